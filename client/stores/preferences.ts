import { defineStore } from 'pinia'
import { computed } from 'vue'
import { getRouter } from '../navigation/router.ts'
import { DESKTOP_BREAKPOINT, mediaQuery } from '../util/media.ts'
import { useStoredValue } from '../util/stored.ts'

/** Display preferences, which are kept across sessions. */
export const usePreferencesStore = defineStore('preferences', () => {
  const slideoutSize = useStoredValue('chatPanelSize', '50%')
  const slideoutOpen = useStoredValue('slideoutOpen', false)
  const condenseQAM = useStoredValue('condenseQAM', false)
  const expandSidebar = useStoredValue('expandSidebar', false)
  const showActionDescriptions = useStoredValue('showActionDescriptions', true)
  const showDeactivatedProfiles = useStoredValue('showDeactivatedProfiles', false)

  const isDesktop = mediaQuery(`(min-width: ${DESKTOP_BREAKPOINT}px)`)
  const sidebarWidth = computed(() => {
    if (!isDesktop.value || !getRouter().currentRoute.value.meta.sectionNav) return '4rem'
    return expandSidebar.value ? 'calc(4rem + 200px)' : '8rem'
  })

  function toggleShowActionDescriptions() {
    showActionDescriptions.value = !showActionDescriptions.value
  }
  function toggleShowDeactivatedProfiles() {
    showDeactivatedProfiles.value = !showDeactivatedProfiles.value
  }
  return {
    slideoutSize,
    slideoutOpen,
    condenseQAM,
    expandSidebar,
    showActionDescriptions,
    showDeactivatedProfiles,
    sidebarWidth,
    toggleShowActionDescriptions,
    toggleShowDeactivatedProfiles,
    $reset() {},
  }
})
