import { computed } from 'vue'
import { logError } from '#client/util/errors.ts'
import { useAppLayoutStore } from '../base/appLayout.ts'
import { eventBus } from '../base/eventBus.ts'
import { useNavigation } from '../navigation/useNavigation.ts'

/** A page's way back: to its parent or, in a narrow window, to the choice of sections. */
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

/** Raised tabs get round corners where the window reaches below the notch of a phone. */
export const hasSafeAreaAtTop = () =>
  parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--safe-area-top')) > 0
