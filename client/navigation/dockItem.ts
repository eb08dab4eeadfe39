import { type AnyId, idValue } from '../util/ids.ts'

export enum DockItemType {
  Group = 0,
  Play = 1,
  Profile = 2,
}

/** A shortcut in the dock at the side of the page. */
export interface DockItem {
  type: DockItemType
  id: number
  /** Whether a group is a favorite. Only groups have this field. */
  favorite?: boolean
}

export const groupDockItem = (groupId: AnyId, favorite = false): DockItem => ({
  type: DockItemType.Group,
  id: idValue(groupId),
  favorite,
})
export const profileDockItem = (accountId: AnyId): DockItem => ({ type: DockItemType.Profile, id: idValue(accountId) })
