import { computed, type Ref, ref } from 'vue'
import { useAppLayoutStore } from '../base/appLayout.ts'
import { useMediaQuery } from '../base/useMediaQuery.ts'
import { useContentResize } from '../scroll/useContentResize.ts'

/** State and actions for the buttons that scroll an overflowing list. */
export function useScrollControls(el: Readonly<Ref<HTMLElement | null>>, vertical = true) {
  const layout = useAppLayoutStore()
  const { matches: scrollsByTouch } = useMediaQuery('(hover: none) or (pointer: coarse)')
  const [visible, content, offset] = [ref(0), ref(0), ref(0)]

  function measureEl() {
    if (!el.value) return
    const { width, height } = el.value.getBoundingClientRect()
    const { scrollWidth, scrollHeight, scrollLeft, scrollTop } = el.value
    visible.value = vertical ? height : width
    content.value = vertical ? scrollHeight : scrollWidth
    offset.value = vertical ? scrollTop : scrollLeft
  }
  useContentResize(el, measureEl)

  const canScrollBack = computed(() => offset.value !== 0)
  const canScrollForward = computed(() => offset.value <= content.value - visible.value - 1)
  const showScrollControls = computed(() => !scrollsByTouch.value && content.value > visible.value)

  const scrollTo = (position: number) =>
    el.value?.scrollTo({ [vertical ? 'top' : 'left']: position, behavior: layout.scrollToBehavior })
  /** Scrolls by half of the visible size, or to the end of a short list. */
  function scroll(direction: 1 | -1, end: number) {
    const isLong = content.value >= visible.value * 2
    scrollTo(isLong ? Math.max(offset.value + (direction * visible.value) / 2, 0) : end)
  }
  return {
    canScrollBack,
    canScrollForward,
    showScrollControls,
    measureEl,
    onScroll: measureEl,
    scrollBack: () => canScrollBack.value && scroll(-1, 0),
    scrollForward: () => canScrollForward.value && scroll(1, content.value),
  }
}
