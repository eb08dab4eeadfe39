import type * as P from '#protocol'
import { NestedMap } from '../../containers/nestedMap.ts'
import { SetMap } from '../../containers/setMap.ts'
import { unbuilt } from '../../unbuilt.ts'
import { CREATABLE_KINDS, type CreatableIndex } from '../kinds.ts'
import type { NotificationItem } from './item.ts'

type Index = CreatableIndex | 'groups' | 'roles'
type Indexes = Record<Index, SetMap<number, number>>

const INDEXES: Index[] = [...CREATABLE_KINDS.map(({ index }) => index), 'groups', 'roles']

/** Which notifications are about which entity: ids by the entity's id. */
export interface NotificationsByEntity extends Indexes {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the members come from the table
export class NotificationsByEntity {
  /** By the group's id, then by the message's. */
  groupMessages = new NestedMap<number, number, Set<number>>({ reactive: true })
  constructor() {
    for (const index of INDEXES) this[index] = new SetMap({ reactive: true })
  }
  addNotification(_item: NotificationItem): void {
    unbuilt()
  }
  removeNotification(_item: NotificationItem): void {
    unbuilt()
  }
  /** Ids of notifications. */
  getNotificationsForEntity(_model: unknown): number[] {
    return unbuilt()
  }
  handleCreatableEvent(_item: NotificationItem, _event: P.Creatable.CreatableEvent, _remove: boolean): void {
    unbuilt()
  }
  handleCreatablesChange(_item: NotificationItem, _change: P.Creatable.CreatablesChange, _remove: boolean): void {
    unbuilt()
  }
  handleCreatableHelper(_index: Index, _entityId: number, _item: NotificationItem, _remove: boolean): void {
    unbuilt()
  }
  reset() {
    for (const index of INDEXES) this[index].clear()
    this.groupMessages.clear()
  }
}
