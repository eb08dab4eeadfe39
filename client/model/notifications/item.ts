import * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { idValues } from '../../util/ids.ts'
import { EntityModel, type Qualified, type RecordCheck, recordCheck } from '../entity.ts'
import { type NotificationLevel, notificationLevel } from '../preferences.ts'

type Required = 'id' | 'kind'
export const assertIsQualifiedNotification: RecordCheck<P.Notification.Notification, Required> = recordCheck(
  'Notification',
  ['id', 'kind'],
)

/** Returns the change of an account or group event. Its type covers only the kinds that both have in common. */
export const notificationChange = (kind: P.Notification.NotificationKind) =>
  kind.value.change as P.Account.AccountChange | undefined

/** Returns the event of a notification in the format of the boot stream. */
export const notificationEvent = (kind: P.Notification.NotificationKind) =>
  kind.Match<P.Aggregate.BootEvent>({
    AccountEvent: P.Aggregate.BootEvent.Account,
    GroupEvent: P.Aggregate.BootEvent.Group,
  })

export class NotificationItem extends EntityModel<P.Id.NotificationId> {
  /** IDs of the devices that received the notification as a push message. */
  devices: number[]
  /** The event that caused the notification. */
  kind: P.Notification.NotificationKind
  level: NotificationLevel
  message: P.Display.Element | null
  read: Date | null
  constructor(record: Qualified<P.Notification.Notification, Required>) {
    super(record.id)
    this.devices = idValues(record.pushNotifications?.deviceIds)
    this.kind = record.kind
    this.level = notificationLevel(record.level)
    this.message = record.message ?? null
    this.read = dateOf(record.read)
  }
  markAsRead() {
    this.read = new Date()
  }
}
