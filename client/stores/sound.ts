import { defineStore } from 'pinia'
import { addressOn, settings } from '../settings.ts'
import { logWarning } from '../util/errors.ts'
import { afterInitialization } from './afterInitialization.ts'

const SOUND_GAP = 1000

export const useSoundStore = defineStore('sound', () => {
  let player: HTMLAudioElement | undefined
  let justPlayed = false

  function initialize() {
    const made = new Audio()
    // The sound's file is fetched after all that the first page shows.
    made.preload = 'none'
    made.src = addressOn(settings.assetHost, '/web/notification.wav')
    void afterInitialization(() => {
      made.preload = 'auto'
    })
    player = made
  }
  /** At most once a second. */
  function playNotificationSound() {
    if (justPlayed) return
    justPlayed = true
    setTimeout(() => {
      justPlayed = false
    }, SOUND_GAP)
    // browsers refuse it on a page that nobody has touched yet
    player?.play().catch(logWarning)
  }
  return { initialize, playNotificationSound }
})
