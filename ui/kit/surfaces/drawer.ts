import type { Direction } from './anchor.ts'

/** What can be said about any drawer. */
export interface DrawerProps {
  title?: string
  description?: string
  direction?: Direction
  /** Keeps the drawer open, but shows nothing of it. */
  hide?: boolean
  includeHandle?: boolean
  noSafeArea?: boolean
  /** Stays where it stands in the page, so that dialogs opened later lie above it. */
  inPlace?: boolean
  /** Lets the whole drawer scroll, not what is inside it. */
  allowOverflow?: boolean
}
