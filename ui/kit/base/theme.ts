import { defineStore } from 'pinia'
import { ref, watch } from 'vue'
import { AppearanceMode, LocalSettings } from './localSettings.ts'
import { useMediaQuery } from './useMediaQuery.ts'
import { palette } from './palette.ts'

/** Light or dark mode, as set by the user or the device. */
export const useThemeStore = defineStore('theme', () => {
  const { matches: deviceIsDark } = useMediaQuery('(prefers-color-scheme: dark)')
  const appearanceMode = ref(LocalSettings.Appearance)
  const darkMode = ref(false)

  function updateDarkMode() {
    const mode = LocalSettings.Appearance
    darkMode.value = mode === AppearanceMode.UseDevice ? deviceIsDark.value : mode === AppearanceMode.DarkMode
  }
  function setAppearanceMode(mode: AppearanceMode) {
    appearanceMode.value = mode
    LocalSettings.Appearance = mode
    updateDarkMode()
  }
  watch(deviceIsDark, updateDarkMode, { immediate: true, flush: 'sync' })
  return { appearanceMode, darkMode, currentTheme: palette, setAppearanceMode }
})
