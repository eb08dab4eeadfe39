import * as P from '#protocol'
import type { Call } from './calls/handler.ts'
import { hasBlocked } from './people/people.ts'
import { withoutTexts } from './texts.ts'

/**
 * Stores a notification for each of the accounts except the initiator, and sends it. The level is the one that the
 * account chose for this kind of event, otherwise `atLeast`. Without a level, there is no notification.
 */
export function notify(
  call: Call,
  accountIds: Iterable<number>,
  kind: P.Notification.NotificationKind,
  atLeast?: P.Account.NotificationLevel,
) {
  const event = kind.value
  const initiator = event.initiator?.value
  const groupId = event instanceof P.Group.GroupEvent ? event.groupId?.value : undefined
  // Notifications don't contain message texts, which would be stored again for each member.
  const kept = withoutTexts(kind)
  for (const id of new Set(accountIds)) {
    const account = id === initiator ? undefined : call.data.accounts.get(id)
    if (!account || hasBlocked(account, initiator, groupId)) continue
    const level = chosenLevel(account, event) ?? atLeast
    if (!level) continue
    const notificationId = call.data.nextId('notification')
    const notification = new P.Notification.Notification({
      id: new P.Id.NotificationId(notificationId),
      kind: kept,
      level,
    })
    call.data.notifications.put([id, notificationId], notification)
    const notificationEvent = new P.Notification.NotificationEvent(new P.Id.AccountId(id), notification)
    call.sendEvent([id], P.Aggregate.BootEvent.Notification(notificationEvent))
  }
}

function chosenLevel(account: P.Account.Account, event: P.Account.AccountEvent | P.Group.GroupEvent) {
  const chosen =
    event instanceof P.Group.GroupEvent
      ? event.changeKind && account.groups?.get(event.groupId!)?.notificationPreferences?.get(event.changeKind)
      : event.changeKind && account.notificationPreferences?.get(event.changeKind)
  return chosen?.level?.IsOfKind('None') ? undefined : chosen?.level
}
