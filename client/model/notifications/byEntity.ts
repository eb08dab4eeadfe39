import type * as P from '#protocol'
import { NestedMap } from '../../containers/nestedMap.ts'
import { SetMap } from '../../containers/setMap.ts'
import { ChatContextType } from '../chat/context.ts'
import { CREATABLE_KINDS, type CreatableIndex, readCreatableEvent, readCreatablesChange } from '../creatableKinds.ts'
import { classifyEntity, EntityType } from './entityType.ts'
import { notificationChange, type NotificationItem } from './item.ts'

type Index = CreatableIndex | 'groups' | 'roles'
type Indexes = Record<Index, SetMap<number, number>>

const INDEXES: Index[] = [...CREATABLE_KINDS.map(({ index }) => index), 'groups', 'roles']

/** IDs of notifications, keyed by the ID of the entity that they are about. */
export interface NotificationsByEntity extends Indexes {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the members come from the table
export class NotificationsByEntity {
  /** Keyed by group ID, then by message ID. */
  groupMessages = new NestedMap<number, number, Set<number>>({ reactive: true })
  addNotification(item: NotificationItem) {
    this.updateIndexes(item, false)
  }
  removeNotification(item: NotificationItem) {
    this.updateIndexes(item, true)
  }
  /** Returns the IDs of the notifications. */
  getNotificationsForEntity(model: unknown): number[] {
    const [type, entity] = classifyEntity(model) ?? []
    if (type === undefined || type === EntityType.Account) return []
    if (type === EntityType.Message) {
      const { type: chatType, groupId } = entity.context
      return chatType === ChatContextType.GroupChat ? [...(this.groupMessages.get(groupId, entity.id) ?? [])] : []
    }
    const index = INDEX_OF[EntityType[type]]
    return index ? [...this[index].getSet(entity.id)] : []
  }

  updateIndexes(item: NotificationItem, remove: boolean) {
    const change = notificationChange(item.kind)
    if (change?.IsOfKind('Creatable')) this.handleCreatableEvent(item, change.value, remove)
    else if (change?.IsOfKind('Creatables')) this.handleCreatablesChange(item, change.value, remove)
    else if (item.kind.IsOfKind('GroupEvent')) this.handleGroupEvent(item, item.kind.value, remove)
  }
  handleGroupEvent(item: NotificationItem, { groupId, change }: P.Group.GroupEvent, remove: boolean) {
    if (change?.IsOfKind('Chat')) {
      const { change: chat }: P.Chat.ChatEvent = change.value
      if (!groupId || !chat.IsOfKind('Messages') || !chat.value.IsOfKind('Message')) return
      const { messageId } = chat.value.value as P.Chat.MessageEvent
      this.handleMessage(item, groupId.value, messageId.value, remove)
    } else if (change?.IsOfKind('Role')) this.handleCreatableHelper('roles', change.value.roleId.value, item, remove)
    else if (change && groupId) this.handleCreatableHelper('groups', groupId.value, item, remove)
  }
  handleMessage(item: NotificationItem, groupId: number, messageId: number, remove: boolean) {
    const ids = this.groupMessages.get(groupId, messageId)
    if (remove) {
      ids?.delete(item.id)
      if (!ids?.size) this.groupMessages.deleteSubValue(groupId, messageId)
    } else if (ids) ids.add(item.id)
    else this.groupMessages.set(groupId, messageId, new Set([item.id]))
  }
  handleCreatableEvent(item: NotificationItem, event: P.Creatable.CreatableEvent, remove: boolean) {
    const read = readCreatableEvent(event)
    if (read?.id != null) this.handleCreatableHelper(read.row.index, read.id, item, remove)
  }
  handleCreatablesChange(item: NotificationItem, change: P.Creatable.CreatablesChange, remove: boolean) {
    const read = readCreatablesChange(change)
    if (read) this.handleCreatableHelper(read.row.index, read.id, item, remove)
  }
  handleCreatableHelper(index: Index, entityId: number, item: NotificationItem, remove: boolean) {
    if (remove) this[index].deleteFromSet(entityId, item.id)
    else this[index].addToSet(entityId, item.id)
  }
  reset() {
    for (const index of INDEXES) this[index].clear()
    this.groupMessages.clear()
  }
}

/** Creates each index on first access, since there may be hundreds of groups, most of which use only one index. */
for (const index of INDEXES)
  Object.defineProperty(NotificationsByEntity.prototype, index, {
    get(this: NotificationsByEntity) {
      const value = new SetMap<number, number>({ reactive: true })
      Object.defineProperty(this, index, { value })
      return value
    },
  })

/** The index for each entity type. Group events without an entity of their own, such as a new member, use `groups`. */
const INDEX_OF: Partial<Record<string, Index>> = {
  ...Object.fromEntries(CREATABLE_KINDS.map(({ kind, index }) => [kind, index])),
  Group: 'groups',
  GroupProfile: 'groups',
  Role: 'roles',
}
