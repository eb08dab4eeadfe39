import { defineStore } from 'pinia'
import { ref } from 'vue'
import { unbuilt } from '../unbuilt.ts'

/** The shell's first window, which goes when the page has something to show. */
export const useSplashscreenStore = defineStore('splashscreen', () => {
  const showSplashscreen = ref(true)
  const setSplashscreenTimeout: (ms?: number) => void = unbuilt
  const hideSplashscreen: () => void = unbuilt
  return { showSplashscreen, setSplashscreenTimeout, hideSplashscreen }
})
