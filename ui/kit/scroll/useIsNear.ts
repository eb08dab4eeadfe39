import { type MaybeComputedElementRef, unrefElement } from '@vueuse/core'
import { onBeforeUnmount, onMounted, readonly, ref } from 'vue'
import { injectScrollVisibilityContext, NEAR } from './visibility.ts'

function isInReach(element: HTMLElement | SVGElement) {
  const { bottom, left, right, top } = element.getBoundingClientRect()
  return top < innerHeight + NEAR && bottom > -NEAR && left < innerWidth + NEAR && right > -NEAR
}

/**
 * Whether an element has come near the viewport. Long lists open faster if they render their entries only then.
 * Elements that are near from the beginning are rendered before the first paint, like those outside of scrolling
 * containers.
 */
export function useIsNear(el: MaybeComputedElementRef) {
  const isNear = ref(false)
  const { observeNearness, scrollingContainer } = injectScrollVisibilityContext()
  let stop = () => {}

  onMounted(() => {
    const element = unrefElement(el)
    if (!element || !scrollingContainer.value || isInReach(element)) {
      isNear.value = true
      return
    }
    stop = observeNearness(element, comesNear => {
      if (!comesNear) return
      isNear.value = true
      stop()
    })
  })
  onBeforeUnmount(() => stop())
  return readonly(isNear)
}
