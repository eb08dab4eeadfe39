import type * as P from '#protocol'
import { readCreatableEvent } from '../../model/creatableKinds.ts'
import { notificationChange } from '../../model/notifications/item.ts'
import { isOnlyInNotificationList, notificationRouteName } from '../../model/notifications/page.ts'
import { routeParamNumber } from '../../navigation/params.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import { useRouteStore } from '../route.ts'

/**
 * Whether the open page shows the subject of a notification. `visible`: it does. `listed`: it does, but in a list where
 * the user may not have noticed it yet. `hidden`: it doesn't.
 */
export type SubjectVisibility = 'visible' | 'listed' | 'hidden'

const same = (shown: number | null, id?: AnyId | null) => id != null && shown === idValue(id)

export function getSubjectVisibility(kind: P.Notification.NotificationKind): SubjectVisibility {
  if (isSubjectOpen(kind)) return 'visible'
  if (!isPageOpen(kind)) return 'hidden'
  return isOnlyInNotificationList(kind) || isMessage(kind) ? 'listed' : 'visible'
}

/** Whether the open page is that of the notification's subject itself, whoever owns it. */
function isSubjectOpen(kind: P.Notification.NotificationKind) {
  const change = notificationChange(kind)
  const route = useRouteStore()
  if (change?.IsOfKind('PlayIds')) return same(route.getPlayId(), change.value.value)
  const read = change?.IsOfKind('Creatable') && readCreatableEvent(change.value)
  return read && same(routeParamNumber(route.currentRoute, read.row.routeParam), read.id)
}

function isPageOpen(kind: P.Notification.NotificationKind) {
  const route = useRouteStore()
  const name = route.currentRoute?.name
  if (kind.IsOfKind('AccountEvent')) return name === notificationRouteName(kind)
  const { groupId, change } = kind.value as P.Group.GroupEvent
  if (!same(route.getGroupId(), groupId)) return false
  return (
    name === notificationRouteName(kind) || (change?.IsOfKind('Role') && same(route.getRoleId(), change.value.roleId))
  )
}

/** Whether the notification is about a message that still exists. */
function isMessage(kind: P.Notification.NotificationKind) {
  const change = kind.value.change as P.Group.GroupChange | undefined
  if (!change?.IsOfKind('Chat')) return false
  const { change: inChat }: P.Chat.ChatEvent = change.value
  const written = inChat.IsOfKind('Messages') && inChat.value.IsOfKind('Message') ? inChat.value.value : null
  return written !== null && (written as P.Chat.MessageEvent).change.is !== 'State'
}
