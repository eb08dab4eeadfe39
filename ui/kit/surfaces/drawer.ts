import type { Direction } from './anchor.ts'

/** Props of all drawers. */
export interface DrawerProps {
  title?: string
  description?: string
  direction?: Direction
  /** Whether an open drawer is invisible. */
  hide?: boolean
  includeHandle?: boolean
  noSafeArea?: boolean
  /** Whether the drawer is rendered in its parent, not in another layer, so that later dialogs open above it. */
  inPlace?: boolean
  /** Whether the whole drawer scrolls, instead of its content. */
  allowOverflow?: boolean
}
