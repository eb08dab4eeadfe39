import type * as P from '#protocol'
import { readCreatableEvent, readCreatablesChange } from '../creatableKinds.ts'
import { notificationChange } from './item.ts'

const GROUP_PAGES: Partial<Record<P.Group.GroupChange['is'], string>> = {
  Chat: 'chat',
  Member: 'members',
  Role: 'roles',
}

/** Returns the name of the page that shows the subject of a notification, by default the list of notifications. */
export function notificationRouteName(kind: P.Notification.NotificationKind) {
  const section = isAboutLibrary(kind) ? 'library' : sectionOf(kind)
  return `${kind.is === 'GroupEvent' ? 'group' : 'account'}:${section ?? 'notifications'}`
}
/** Whether no other page shows the subject of a notification. */
export const isOnlyInNotificationList = (kind: P.Notification.NotificationKind) =>
  notificationRouteName(kind).endsWith(':notifications')

function isAboutLibrary(kind: P.Notification.NotificationKind) {
  const change = notificationChange(kind)
  if (change?.IsOfKind('Creatable')) return readCreatableEvent(change.value)?.row.kind === 'Library'
  return change?.IsOfKind('Creatables') && readCreatablesChange(change.value)?.row.kind === 'Library'
}

function sectionOf(kind: P.Notification.NotificationKind) {
  if (kind.IsOfKind('GroupEvent')) return kind.value.change && GROUP_PAGES[kind.value.change.is]
  const { change } = kind.value as P.Account.AccountEvent
  if (!change?.IsOfKind('Friend')) return
  const { change: step } = change.value
  if (step.IsOfKind('Accepted')) return 'friends'
  if (step.IsOfKind('Invited') && step.value.is === 'Receiver') return 'friends:inboundRequests'
}

/** Whether users see a notification only if they have turned on notifications of its kind. */
export function isOptIn(kind: P.Notification.NotificationKind) {
  const change = notificationChange(kind)
  if (!change || sectionOf(kind)) return false
  if (change.IsOfKind('PlayIds')) return change.value.is === 'Remove'
  return !['Creatable', 'Post'].includes(change.is)
}
