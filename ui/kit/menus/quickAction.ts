import type { RouteLocationRaw } from 'vue-router'

/** What the user can create from a page: it leads somewhere or does something. */
export interface QuickAction {
  title: string
  description?: string
  icon: string
  highlighted?: boolean
  route?: RouteLocationRaw
  onClick?(): void
}

/** Up to so many items stand in one column. */
export const CONDENSED_ITEMS = 4

/** Where a key leads among `count` items that stand row by row in one column or two; null when it leads nowhere. */
export function movedFocus(
  { key, shiftKey }: Pick<KeyboardEvent, 'key' | 'shiftKey'>,
  focused: number,
  count: number,
  columns: 1 | 2,
) {
  const isLeft = focused % 2 === 0
  const targets: Record<string, number> = {
    ArrowDown: focused + columns,
    ArrowUp: focused - columns,
    ArrowLeft: isLeft ? -1 : focused - 1,
    ArrowRight: isLeft ? focused + 1 : -1,
    Tab: shiftKey ? focused - 1 : focused + 1,
  }
  const target = targets[key] ?? -1
  return target >= 0 && target < count ? target : null
}
