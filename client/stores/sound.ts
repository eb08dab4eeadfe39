import { defineStore } from 'pinia'
import { addressOn, settings } from '../settings.ts'
import { logWarning } from '../util/errors.ts'

const SOUND_GAP = 1000

export const useSoundStore = defineStore('sound', () => {
  let player: HTMLAudioElement | undefined
  let justPlayed = false

  function initialize() {
    player = new Audio(addressOn(settings.assetHost, '/web/notification.wav'))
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
