import { defineStore } from 'pinia'
import { unbuilt } from '../unbuilt.ts'

export const useSoundStore = defineStore('sound', () => {
  const initialize: () => void = unbuilt
  /** At most once a second. */
  const playNotificationSound: () => void = unbuilt
  return { initialize, playNotificationSound }
})
