import { computed, reactive, toRaw } from 'vue'
import type * as P from '#protocol'
import { idValue } from '../../util/ids.ts'
import { filterMap } from '../../util/lists.ts'
import { readCreatableEvent, readCreatablesChange } from '../creatableKinds.ts'
import { NotificationsByEntity } from './byEntity.ts'
import { notificationChange, type NotificationItem } from './item.ts'
import {
  emptyNotificationSections,
  type KeyedSection,
  type NotificationSections,
  type PlainSection,
} from './sections.ts'

/** The unread notifications of an account, either all of them or only those about one group. */
export class NotificationAggregator {
  notifications = reactive(new Map()) as Map<number, NotificationItem>
  notificationsByEntity = new NotificationsByEntity()
  /** Returns the notifications by section. They are sorted into sections on access, not for every change. */
  readSections: () => NotificationSections
  constructor(items: Iterable<NotificationItem> = []) {
    const sections = computed(() => this.processNotifications())
    this.readSections = () => sections.value
    for (const item of items) this.addNotification(item)
  }
  get hasAnyNotifications() {
    return this.notifications.size > 0
  }
  get notificationsBySection() {
    return this.readSections()
  }
  addNotification(item: NotificationItem) {
    if (item.read) {
      console.debug('Only unread notifications should be added to the notification aggregator.')
      return
    }
    const previous = this.notifications.get(item.id)
    if (previous) this.notificationsByEntity.removeNotification(previous)
    this.notifications.set(item.id, item)
    this.notificationsByEntity.addNotification(item)
  }
  removeNotification(id: number) {
    const item = this.notifications.get(id)
    if (item) this.notificationsByEntity.removeNotification(item)
    this.notifications.delete(id)
  }
  getNotification(id: number) {
    return this.notifications.get(id) ?? null
  }
  getNotifications() {
    return [...this.notifications.values()]
  }
  getNotificationIds() {
    return [...this.notifications.keys()]
  }
  getNotificationsForEntity(model: unknown): NotificationItem[] {
    return filterMap(this.notificationsByEntity.getNotificationsForEntity(model), id => this.getNotification(id))
  }
  getUnreadNotificationsForSection(section: KeyedSection | PlainSection): NotificationItem[] {
    const entries = this.notificationsBySection[section]
    const ids = Array.isArray(entries) ? entries : Array.from(entries, ([, id]) => id)
    return filterMap(ids, id => this.getNotification(id))
  }

  processNotifications(): NotificationSections {
    const sections = emptyNotificationSections()
    // A busy group may have thousands of unread notifications, and this runs again for each new one. So read the raw
    // items. The size is enough to track changes, since items keep their kind.
    if (this.notifications.size)
      for (const item of toRaw(this.notifications).values()) this.processNotification(item, sections)
    return sections
  }
  processNotification({ id, kind }: NotificationItem, sections: NotificationSections) {
    const change = notificationChange(kind)
    if (change?.IsOfKind('Creatable')) this.processCreatableChange(id, change.value, sections)
    else if (change?.IsOfKind('Creatables')) this.processCreatablesChange(id, change.value, sections)
    else if (kind.IsOfKind('AccountEvent')) addToAccountSection(id, kind.value.change, sections)
    else if (kind.IsOfKind('GroupEvent')) addToGroupSection(id, kind.value.change, sections)
  }
  processCreatableChange(id: number, event: P.Creatable.CreatableEvent, sections: NotificationSections) {
    const read = readCreatableEvent(event)
    if (read?.id != null) sections[read.row.section].pushToArray(read.id, id)
  }
  processCreatablesChange(id: number, change: P.Creatable.CreatablesChange, sections: NotificationSections) {
    const read = readCreatablesChange(change)
    if (read) sections[read.row.section].pushToArray(read.id, id)
  }
}

function addToAccountSection(id: number, change: P.Account.AccountChange | undefined, sections: NotificationSections) {
  if (change?.IsOfKind('PlayIds')) sections.Plays.pushToArray(idValue(change.value.value), id)
  else if (change?.IsOfKind('Groups') && change.value.change.IsOfKind('Insert'))
    sections.Groups.pushToArray(idValue(change.value.groupId), id)
}

function addToGroupSection(id: number, change: P.Group.GroupChange | undefined, sections: NotificationSections) {
  if (change?.IsOfKind('Chat')) sections.Chat.push(id)
  else if (change?.IsOfKind('Profile')) sections.Profile.push(id)
  else if (change?.IsOfKind('Member')) sections.Members.pushToArray(idValue(change.value.accountId), id)
  else if (change?.IsOfKind('Role')) sections.Roles.pushToArray(idValue(change.value.roleId), id)
}
