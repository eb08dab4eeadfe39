import { nextTick, type Ref, watch } from 'vue'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { injectScrollVisibilityContext } from '#ui/kit/scroll/visibility.ts'

const TIMING = { id: 'dock', duration: 200, easing: 'cubic-bezier(0.2, 0, 0, 1)' }
/** Height of an item, in pixels. */
const HEIGHT = 48
const GONE = { opacity: 0, transform: 'scale(0.5)' }

/**
 * Animates items of a list when they are added, removed or reordered. Skips items outside the visible area, since there
 * may be hundreds.
 */
export function useMovingItems(list: Readonly<Ref<HTMLElement | null>>, order: () => readonly unknown[]) {
  const layout = useAppLayoutStore()
  const { scrollingContainer } = injectScrollVisibilityContext()
  const placesOf = ({ children }: HTMLElement) =>
    new Map(Array.from(children as HTMLCollectionOf<HTMLElement>, item => [item, item.offsetTop]))

  watch(
    () => order().join(),
    async () => {
      if (!list.value || layout.prefersReducedMotion) return
      const before = placesOf(list.value)
      await nextTick()
      if (list.value) move(list.value, before)
    },
  )
  function move(el: HTMLElement, before: ReturnType<typeof placesOf>) {
    const now = placesOf(el)
    const view = (scrollingContainer.value ?? document.documentElement).getBoundingClientRect()
    const start = view.top - el.getBoundingClientRect().top
    const isSeen = (top = -Infinity) => top > start - HEIGHT && top < start + view.height

    for (const [item, top] of now) {
      const former = before.get(item)
      if (former === top || !(isSeen(top) || isSeen(former))) continue
      item.animate([former === undefined ? GONE : { transform: `translateY(${former - top}px)` }, {}], TIMING)
    }
    for (const [item, top] of before) if (!now.has(item) && isSeen(top)) leave(el, item, top)
  }
  /** Animates a removed item, which ignores clicks and the focus by then. */
  function leave(el: HTMLElement, item: HTMLElement, top: number) {
    item.inert = true
    item.style.cssText += `position: absolute; top: ${top}px;`
    el.append(item)
    item.animate([{}, GONE], TIMING).onfinish = () => item.remove()
  }
}
