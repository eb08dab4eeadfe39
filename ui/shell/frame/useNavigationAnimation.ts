import { ref } from 'vue'
import { useBusEvent } from '#ui/kit/base/eventBus.ts'

/** Returns the animation for the next page, which the clicked link announces on the event bus. */
export function useNavigationAnimation() {
  const navigationAnimationName = ref<'' | 'navigate-forward' | 'navigate-backward'>('')
  const clearNavigationAnimationName = () => {
    navigationAnimationName.value = ''
  }
  useBusEvent('NAVIGATING_FORWARD', () => {
    navigationAnimationName.value = 'navigate-forward'
  })
  useBusEvent('NAVIGATING_BACKWARD', () => {
    navigationAnimationName.value = 'navigate-backward'
  })
  useBusEvent('NAVIGATING_NONE', clearNavigationAnimationName)
  return { navigationAnimationName, clearNavigationAnimationName }
}
