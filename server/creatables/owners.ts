import * as P from '#protocol'
import { groupAudience } from '../people/audience.ts'
import { accountEvent, groupEvent } from '../calls/events.ts'
import type { Call } from '../calls/handler.ts'
import type { Data } from '../data/data.ts'
import type { Table } from '../data/table.ts'
import { notify } from '../notify.ts'
import { refuse } from '../refusal.ts'
import { hasPermission, notAllowed, type Permission } from '../people/rights.ts'

export type Owner = P.Auth.Creator

export const isSameOwner = (one?: Owner, other?: Owner) =>
  !!one && one.kind === other?.kind && one.value.value === other.value.value

/**
 * Returns whether an account may act for an owner: for any account of its e-mail record, and for a group in which its
 * role grants the permission.
 */
export function canActFor({ data }: { data: Data }, accountId: number, owner: Owner, permission: Permission) {
  return owner.Match({
    AccountId: ({ value }) =>
      value === accountId || sameEmail(data.accounts.get(value)?.emailId, data.accounts.get(accountId)?.emailId),
    GroupId({ value }) {
      const group = data.groups.get(value)
      return !!group && hasPermission(group, accountId, permission)
    },
  })
}

const sameEmail = (one?: P.Id.EmailId, other?: P.Id.EmailId) => !!one && one.value === other?.value

export function requireOwnerPermission(
  call: Call,
  owner: Owner | undefined,
  permission: Permission,
): asserts owner is Owner {
  if (!owner) throw refuse.usage('The owner is missing')
  if (canActFor(call, call.caller().accountId, owner, permission)) return
  throw owner.IsOfKind('GroupId') ? notAllowed() : refuse.unauthorized('This belongs to another account')
}

/** Changes that have the same form for accounts and for groups. */
type OwnerChange =
  | ['Creatable', P.Creatable.CreatableEvent]
  | ['Creatables', P.Creatable.CreatablesChange]
  | ['Library', P.Commerce.LibraryEvent]

/**
 * Sends a change to the owner: to an account, or to the members of a group. Members may need a permission to get it.
 */
export function sendToOwner(call: Call, owner: Owner, [name, value]: OwnerChange, permission?: Permission) {
  const { AccountChange } = P.Account
  const { GroupChange } = P.Group
  owner.Match({
    AccountId({ value: id }) {
      const change = new AccountChange(AccountChange.TorvelKind[name], value)
      const event = accountEvent(call, id, change)
      call.sendEvent([id], P.Aggregate.BootEvent.Account(event))
      notify(call, [id], P.Notification.NotificationKind.AccountEvent(event))
    },
    GroupId({ value: id }) {
      const event = groupEvent(call, id, new GroupChange(GroupChange.TorvelKind[name], value))
      const group = call.data.groups.get(id)!
      const everybody = groupAudience(group)
      const viewers = everybody.filter(member => !permission || hasPermission(group, member, permission))
      call.sendEvent(name === 'Creatable' ? viewers : everybody, P.Aggregate.BootEvent.Group(event))
      notify(call, viewers, P.Notification.NotificationKind.GroupEvent(event))
    },
  })
}

type OwnerRecord = P.Account.Account | P.Group.Group

const recordsOf = ({ data }: Call, owner: Owner) =>
  (owner.IsOfKind('GroupId') ? data.groups : data.accounts) as Table<number, OwnerRecord>

export function changeOwnerRecord(call: Call, owner: Owner, change: (record: OwnerRecord) => void) {
  const records = recordsOf(call, owner)
  const record = records.get(owner.value.value)
  if (!record) throw refuse.notFound('No such owner')
  change(record)
  records.put(owner.value.value, record)
}

export function libraryOf(call: Call, owner: Owner) {
  const id = recordsOf(call, owner).get(owner.value.value)?.libraryId
  return id && call.data.libraries.get(id.value)
}
