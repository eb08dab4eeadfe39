import type { RouteLocationAsRelativeGeneric as NamedRoute } from 'vue-router'

export interface Section {
  /** Null for an entry with an action instead of a page. */
  route: NamedRoute | null
  /** Names of other routes on which the entry is active. */
  additional?: string[]
  badge?: number | boolean
}
/** Sections of a profile or group. Undefined sections aren't shown. */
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
