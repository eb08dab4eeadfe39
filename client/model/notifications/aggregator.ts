import type * as P from '#protocol'
import { unbuilt } from '../../unbuilt.ts'
import { NotificationsByEntity } from './byEntity.ts'
import type { NotificationItem } from './item.ts'
import {
  emptyNotificationSections,
  type KeyedSection,
  type NotificationSections,
  type PlainSection,
} from './sections.ts'

/** The unread notifications of an account, or of an account about one group. */
export class NotificationAggregator {
  notifications = new Map<number, NotificationItem>()
  notificationsBySection: NotificationSections = emptyNotificationSections()
  notificationsByEntity = new NotificationsByEntity()
  constructor(items: Iterable<NotificationItem> = []) {
    for (const item of items) this.addNotification(item)
  }
  get hasAnyNotifications() {
    return this.notifications.size > 0
  }
  addNotification(_item: NotificationItem): void {
    unbuilt()
  }
  removeNotification(_id: number): void {
    unbuilt()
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
  getNotificationsForEntity(_model: unknown): NotificationItem[] {
    return unbuilt()
  }
  getUnreadNotificationsForSection(_section: KeyedSection | PlainSection): NotificationItem[] {
    return unbuilt()
  }
  processNotification(_item: NotificationItem): void {
    unbuilt()
  }
  processCreatableChange(_item: NotificationItem, _event: P.Creatable.CreatableEvent): void {
    unbuilt()
  }
  processCreatablesChange(_item: NotificationItem, _change: P.Creatable.CreatablesChange): void {
    unbuilt()
  }
  /** Files everything anew. */
  processNotifications(): void {
    unbuilt()
  }
}
