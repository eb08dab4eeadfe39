import type { RouteLocationRaw } from 'vue-router'

/** Action for creating something on a page. It opens `route` or calls `onClick`. */
export interface QuickAction {
  title: string
  description?: string
  icon: string
  highlighted?: boolean
  route?: RouteLocationRaw
  onClick?(): void
}

/** Maximum number of items in a single column. */
export const CONDENSED_ITEMS = 4

/** Returns the index of the item that a key focuses in a grid of one or two columns, or null if there is none. */
export function nextFocusIndex(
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
