import { defineStore } from 'pinia'
import { settings, urlOnHost } from '../settings.ts'
import { logWarning } from '../util/errors.ts'
import { afterInitialization } from './afterInitialization.ts'

/** Minimum time between two sounds, in milliseconds. */
const SOUND_GAP = 1000

export const useSoundStore = defineStore('sound', () => {
  let player: HTMLAudioElement | undefined
  let justPlayed = false

  function initialize() {
    const made = new Audio()
    // Load the sound file only after everything that the first page needs.
    made.preload = 'none'
    made.src = urlOnHost(settings.assetHost, '/web/notification.wav')
    void afterInitialization(() => {
      made.preload = 'auto'
    })
    player = made
  }
  /** Plays the sound, at most once a second. */
  function playNotificationSound() {
    if (justPlayed) return
    justPlayed = true
    setTimeout(() => {
      justPlayed = false
    }, SOUND_GAP)
    // Browsers reject playback before the first user input on the page.
    player?.play().catch(logWarning)
  }
  return { initialize, playNotificationSound }
})
