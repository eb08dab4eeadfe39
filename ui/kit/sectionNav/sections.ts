import type { RouteLocationAsRelativeGeneric as NamedRoute } from 'vue-router'

export interface Section {
  /** Null for an entry that acts instead of navigating. */
  route: NamedRoute | null
  /** Further route names under which the entry is the current one. */
  additional?: string[]
  badge?: number | boolean
}
/** The sections of a profile or a group. An absent one is not shown. */
export interface Sections {
  profile?: Section & { onClick(): void }
  friends?: Section
  marketplace?: Section
  libraries?: Section
  chat?: Section
  members?: Section & { onlineCount: number; totalCount: number }
  drive?: Section
  settings?: Section
  notifications?: Section & { silent: boolean }
  search?: Section
}
