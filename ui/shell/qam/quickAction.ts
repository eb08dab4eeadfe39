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
