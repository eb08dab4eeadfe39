import * as P from '#protocol'
import { groupEvent } from '../calls/events.ts'
import type { Call } from '../calls/handler.ts'
import { notify } from '../notify.ts'

/** Returns the accounts that get the events of a group: its members and the accounts invited to it. */
export const groupAudience = (group: P.Group.Group) => [...(group.members?.keys() ?? [])].map(id => id.value)

/**
 * Sends a change to a group's audience and returns the event, which is also the response. Notifies members who chose
 * notifications for such changes, and the `concerned` accounts in any case.
 */
export function broadcastGroupChange(
  call: Call,
  group: P.Group.Group,
  change: P.Group.GroupChange,
  concerned: number[] = [],
) {
  const event = groupEvent(call, group.id!.value, change)
  call.sendEvent(groupAudience(group), P.Aggregate.BootEvent.Group(event))
  const kind = P.Notification.NotificationKind.GroupEvent(event)
  notify(call, concerned, kind, P.Account.NotificationLevel.App())
  const joined = [...(group.members ?? [])].filter(([, { state }]) => state?.IsOfKind('Active'))
  const others = joined.map(([id]) => id.value).filter(id => !concerned.includes(id))
  notify(call, others, kind)
  return event
}
