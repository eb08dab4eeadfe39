import { nextTick, type Ref, watch } from 'vue'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { injectScrollVisibilityContext } from '#ui/kit/scroll/visibility.ts'

const TIMING = { id: 'dock', duration: 200, easing: 'cubic-bezier(0.2, 0, 0, 1)' }
/** Height of an item, in pixels. */
const ITEM_HEIGHT = 48
const HIDDEN = { opacity: 0, transform: 'scale(0.5)' }

/**
 * Animates items of a list when they are added, removed or reordered. Skips items outside the visible area, since there
 * may be hundreds.
 */
export function useListAnimation(list: Readonly<Ref<HTMLElement | null>>, order: () => readonly unknown[]) {
  const layout = useAppLayoutStore()
  const { scrollingContainer } = injectScrollVisibilityContext()
  const positionsOf = ({ children }: HTMLElement) =>
    new Map(Array.from(children as HTMLCollectionOf<HTMLElement>, item => [item, item.offsetTop]))

  watch(
    () => order().join(),
    async () => {
      if (!list.value || layout.prefersReducedMotion) return
      const before = positionsOf(list.value)
      await nextTick()
      if (list.value) animateChanges(list.value, before)
    },
  )
  function animateChanges(el: HTMLElement, before: ReturnType<typeof positionsOf>) {
    const now = positionsOf(el)
    const view = (scrollingContainer.value ?? document.documentElement).getBoundingClientRect()
    const start = view.top - el.getBoundingClientRect().top
    const isVisible = (top = -Infinity) => top > start - ITEM_HEIGHT && top < start + view.height

    for (const [item, top] of now) {
      const oldTop = before.get(item)
      if (oldTop === top || !(isVisible(top) || isVisible(oldTop))) continue
      item.animate([oldTop === undefined ? HIDDEN : { transform: `translateY(${oldTop - top}px)` }, {}], TIMING)
    }
    for (const [item, top] of before) if (!now.has(item) && isVisible(top)) animateRemoval(el, item, top)
  }
  /** Animates a removed item, which ignores clicks and the focus by then. */
  function animateRemoval(el: HTMLElement, item: HTMLElement, top: number) {
    item.inert = true
    item.style.cssText += `position: absolute; top: ${top}px;`
    el.append(item)
    item.animate([{}, HIDDEN], TIMING).onfinish = () => item.remove()
  }
}
