import * as P from '#protocol'
import { relatedAccounts, visibilityFor, profilesOf } from './people/visibility.ts'
import { rowsInBoundary } from './boundary.ts'
import type { Call, Caller } from './calls/handler.ts'
import { accountsOf } from './people/people.ts'

/** Maximum number of unread notifications per group in a baseline. */
const UNREAD_OF_GROUP = 300
/** Maximum size of an account's notifications that are read for a baseline, in bytes. Years of use produce less. */
const LONGEST_HISTORY = 16 * 1024 * 1024

/** Returns a client's initial data: the accounts of its e-mail record and everything related to them. */
export function baseline(call: Call, { deviceId, emailId }: Caller, token: P.Auth.DeviceToken) {
  const { data } = call
  const accounts = accountsOf(data, emailId)
  const own = accounts.map(account => account.id!.value)
  const known = relatedAccounts(data, own)
  for (const id of own) known.delete(id)
  const viewer = visibilityFor(data, own, id => !!known.get(id))
  const present = data.accounts.getAll([...known.keys()].filter(call.isOnline)).filter(viewer.canSeePresence)
  const groupIds = accounts.flatMap(account => [...(account.groups?.keys() ?? [])].map(id => id.value))
  const blocked = accounts.flatMap(account => [...(account.blocked?.accountIds ?? [])].map(id => id.value))
  const asId = (id: number) => new P.Id.AccountId(id)

  /** Returns the IDs of the accounts' own emojis or emoji sets. Clients request the standard ones separately. */
  const made = (kind: 'emojiIds' | 'reactablesIds') =>
    accounts.flatMap(({ creatables }) => [...(creatables?.[kind] ?? [])].map(id => id.value))

  const device = data.devices.get(deviceId)!
  device.token = token

  return new P.Aggregate.Baseline({
    device,
    accountMap: new P.Account.AccountMap(accounts.map(account => [account.id!, account])),
    users: new P.User.UserList(data.users.getAll(accounts.map(({ userId }) => userId!.value))),
    groups: new P.Group.Groups(data.groups.getAll(groupIds)),
    // Include blocked accounts, since users need their names to unblock them.
    profiles: profilesOf(data, [...known.keys(), ...blocked], viewer),
    // Include the caller's own accounts, which are online from now on.
    online: new P.Id.AccountIds([...own.map(asId), ...present.map(({ id }) => id!)]),
    features: new P.Feature.Features(data.features.values()),
    emojis: new P.Emoji.Emojis(data.emojis.getAll(made('emojiIds'))),
    reactables: new P.Reaction.ReactablesList(data.reactables.getAll(made('reactablesIds'))),
    unreadNotifications: new P.Notification.AccountNotifications(
      own.map(id => [asId(id), new P.Notification.Notifications(takeUnread(call, id))]),
    ),
  })
}

/**
 * Returns an account's unread notifications: all of its own, and the newest of each group. Marks older ones as read, so
 * that the next start doesn't return them.
 */
function takeUnread({ data, now }: Call, accountId: number) {
  const counts = new Map<number, number>()
  const isWanted = ({ kind }: P.Notification.Notification) => {
    const groupId = kind?.IsOfKind('GroupEvent') && kind.value.groupId?.value
    if (!groupId) return true
    const count = (counts.get(groupId) ?? 0) + 1
    counts.set(groupId, count)
    return count <= UNREAD_OF_GROUP
  }
  const taken: P.Notification.Notification[] = []
  const history = rowsInBoundary(data.notifications, accountId, P.Data.Boundary.All(), LONGEST_HISTORY)
  for (const notification of history.reverse()) {
    if (notification.read) continue
    if (isWanted(notification)) taken.push(notification)
    else data.notifications.put([accountId, notification.id!.value], Object.assign(notification, { read: now }))
  }
  return taken.reverse()
}
