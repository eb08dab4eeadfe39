import { computed } from 'vue'
import { logError } from '#client/util/errors.ts'
import { useAppLayoutStore } from '../base/appLayout.ts'
import { eventBus } from '../base/eventBus.ts'
import { useNavigation } from '../navigation/useNavigation.ts'

/** Back button of a page, which leads to the parent page or, in a narrow window, to the section switcher. */
export function useBackControl() {
  const { route, backRoute, navigateTo } = useNavigation()
  const appLayoutStore = useAppLayoutStore()
  const withBackRoute = computed(
    () => Boolean(backRoute.value) || (appLayoutStore.isMobile && Boolean(route.meta.sectionNav)),
  )
  async function goBack() {
    if (backRoute.value) await navigateTo(backRoute.value).catch(logError)
    else eventBus.emit('SHOW_CONTEXT_SWITCHER')
  }
  return { route, appLayoutStore, withBackRoute, goBack }
}

/** Whether the window extends below the notch of a phone, where prominent tabs have round corners. */
export const hasSafeAreaAtTop = () =>
  parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--safe-area-top')) > 0
