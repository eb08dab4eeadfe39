import { defineStore } from 'pinia'
import { ref } from 'vue'
import { shellBridge } from '../bridge.ts'
import { logError } from '../util/errors.ts'

/** The shell's splash window, which closes when the page has content to show. */
export const useSplashscreenStore = defineStore('splashscreen', () => {
  const showSplashscreen = ref(true)
  let timer: ReturnType<typeof setTimeout> | undefined
  let hidden = false

  function setSplashscreenTimeout(ms = 3000) {
    clearTimeout(timer)
    timer = setTimeout(hideSplashscreen, ms)
  }
  function hideSplashscreen() {
    clearTimeout(timer)
    if (hidden) return
    hidden = true
    shellBridge()?.hideSplashScreen().catch(logError)
  }
  return { showSplashscreen, setSplashscreenTimeout, hideSplashscreen }
})
