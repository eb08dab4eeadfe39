import * as P from '#protocol'
import { groupEvent } from '../calls/events.ts'
import type { Call } from '../calls/handler.ts'
import { notify } from '../notify.ts'

/** Who sees what happens in a group: its members and the accounts invited to it. */
export const groupAudience = (group: P.Group.Group) => [...(group.members?.keys() ?? [])].map(id => id.value)

/**
 * Tells a group's audience of a change and returns the event as the reply. Members who want to hear of such changes
 * are notified, and `concerned` accounts in any case.
 */
export function announce(call: Call, group: P.Group.Group, change: P.Group.GroupChange, concerned: number[] = []) {
  const event = groupEvent(call, group.id!.value, change)
  call.tell(groupAudience(group), P.Aggregate.BootEvent.Group(event))
  const kind = P.Notification.NotificationKind.GroupEvent(event)
  notify(call, concerned, kind, P.Account.NotificationLevel.App())
  const joined = [...(group.members ?? [])].filter(([, { state }]) => state?.IsOfKind('Active'))
  const others = joined.map(([id]) => id.value).filter(id => !concerned.includes(id))
  notify(call, others, kind)
  return event
}
