import { onScopeDispose, type Ref, watch } from 'vue'

interface Day {
  messagesByDate: { key: string }
  setVisible(visible: boolean): void
}
/** How far outside the window, in pixels, a day is still drawn. */
const MARGIN = 600

/** Tells each day whether it is near enough to be drawn. */
export function useFarDays(
  scrollWindow: Readonly<Ref<HTMLElement | null>>,
  bundledMessages: Readonly<Ref<readonly unknown[]>>,
  shownDays: Readonly<Ref<readonly (Day | null)[] | null>>,
) {
  let observer: IntersectionObserver | undefined
  function follow(entries: IntersectionObserverEntry[]) {
    const days = new Map(shownDays.value?.map(day => [day?.messagesByDate.key, day]))
    for (const { target, isIntersecting } of entries)
      days.get((target as HTMLElement).dataset.elKey)?.setVisible(isIntersecting)
  }
  watch(
    [scrollWindow, bundledMessages],
    ([root], [previous]) => {
      if (root !== previous) {
        observer?.disconnect()
        observer = root ? new IntersectionObserver(follow, { root, rootMargin: `${MARGIN}px 0px` }) : undefined
      }
      // Those that are watched already stay as they are.
      for (const day of root?.querySelectorAll(':scope > [data-el-key]') ?? []) observer?.observe(day)
    },
    { immediate: true, flush: 'post' },
  )
  onScopeDispose(() => observer?.disconnect())
}
