import { useLocalStorage } from '@vueuse/core'
import { defineStore } from 'pinia'
import { computed } from 'vue'

/** Settings of this device that belong to no other store. */
export const useSettingsStore = defineStore('settings', () => {
  const settings = useLocalStorage<{ useTabs?: boolean } | null>('settings', { useTabs: true })
  const useTabs = computed({
    get: () => settings.value?.useTabs ?? true,
    set(on) {
      settings.value = { ...settings.value, useTabs: on }
    },
  })
  return { useTabs, $reset() {} }
})
