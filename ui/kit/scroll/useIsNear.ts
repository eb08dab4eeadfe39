import { type MaybeComputedElementRef, unrefElement } from '@vueuse/core'
import { onBeforeUnmount, onMounted, readonly, ref } from 'vue'
import { injectScrollVisibilityContext, NEAR } from './visibility.ts'

function isInReach(element: HTMLElement | SVGElement) {
  const { bottom, left, right, top } = element.getBoundingClientRect()
  return top < innerHeight + NEAR && bottom > -NEAR && left < innerWidth + NEAR && right > -NEAR
}

/**
 * Whether a part of a page has come near to what is seen of it. Long lists open at once when their entries wait for it.
 * What is in sight from the beginning is there before anything is painted; so is all that doesn't scroll.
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
