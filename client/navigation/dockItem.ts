import { type AnyId, idValue } from '../util/ids.ts'

export enum DockItemType {
  Group = 0,
  Play = 1,
  Profile = 2,
}

/** A shortcut at the side of the page. */
export interface DockItem {
  type: DockItemType
  id: number
  /** Only groups have it. */
  favorite?: boolean
}

export const groupDockItem = (groupId: AnyId, favorite = false): DockItem => ({
  type: DockItemType.Group,
  id: idValue(groupId),
  favorite,
})
export const profileDockItem = (accountId: AnyId): DockItem => ({ type: DockItemType.Profile, id: idValue(accountId) })
