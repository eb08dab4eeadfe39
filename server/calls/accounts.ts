import * as P from '#protocol'
import { relatedAccounts, presenceAudience, visibilityFor, profilesOf } from '../people/visibility.ts'
import { listedIds } from '../boundary.ts'
import { withVisibilityUpdates } from '../people/visibilityUpdates.ts'
import { accountIdsOf, addAccount, isActivated } from '../people/people.ts'
import { refuse } from '../refusal.ts'
import { checkName, checkTexts } from '../texts.ts'
import { accountEvent, stamp } from './events.ts'
import type { Call, Handlers } from './handler.ts'
import { setField } from './setField.ts'

const { AccountChange } = P.Account
const { EMPTY } = P.TorvelRuntime

const RECENT_EMOJIS = 32
/** Maximum number of profiles in a response. Pickers request all profiles once and search them locally. */
const MAX_PROFILES = 1000

export const accountCalls = {
  AccountChangeAccount({ accountId, change }, call) {
    if (!change) throw refuse.usage('The change is missing')
    checkTexts(change)
    if (change.IsOfKind('Create')) return createAccount(call, change.value)

    const { emailId } = call.caller()
    const account = accountId && call.data.accounts.get(accountId.value)
    if (account?.emailId?.value !== emailId) throw refuse.unauthorized('This account is not yours')
    const applied = withVisibilityUpdates(call, account.id!.value, affectedBy(call, account, change), () => {
      const result = apply(call, account, change)
      call.data.accounts.put(account.id!.value, account)
      return result
    })
    const event = accountEvent(call, account.id!.value, applied)
    call.sendEvent([account.id!.value], P.Aggregate.BootEvent.Account(event))
    if (applied.IsOfKind('Profile')) sendProfileChange(call, account.id!, applied.value)
    return event
  },

  AccountGetAccounts({ entityIds }, call) {
    const { emailId } = call.caller()
    const accounts = call.data.accounts.getAll([...entityIds].map(id => id.value))
    return new P.Account.Accounts(accounts.filter(account => account.emailId?.value === emailId))
  },

  AccountGetProfiles(boundary, call) {
    const viewer = visibilityFor(call.data, accountIdsOf(call.data, call.lastCaller?.emailId))
    return profilesOf(call.data, listedIds(boundary).slice(0, MAX_PROFILES), viewer)
  },

  AccountSearchProfiles({ profileSearch, boundary }, call) {
    const { canSeeStatus } = visibilityFor(call.data, accountIdsOf(call.data, call.caller().emailId))
    const part = profileSearch?.IsOfKind('Name') ? profileSearch.value.value.trim().toLowerCase() : ''
    const limit = boundary?.IsOfKind('First') ? Math.min(boundary.value.value, MAX_PROFILES) : MAX_PROFILES
    const found = new P.Account.Profiles()
    for (const [id, account] of call.data.accounts.range()) {
      if (found.size >= limit) break
      const { profile } = account
      if (!profile?.state?.IsOfKind('Active')) continue
      if (profile.name?.value.toLowerCase().includes(part) && canSeeStatus(account) && isActivated(call.data, account))
        found.add(new P.Id.AccountId(id), profile)
    }
    return found
  },

  AccountReport({ report }, call) {
    if (!report?.entity || !report.reason) throw refuse.usage('The reported entity or the reason is missing')
    checkTexts(report)
    const { accountId, deviceId, emailId } = call.caller()
    report.id = new P.Id.ReportId(call.data.nextId('report'))
    report.created = call.now
    report.reporter = new P.Auth.Identity({
      accountId: new P.Id.AccountId(accountId),
      deviceId: new P.Id.DeviceId(deviceId),
      emailId: new P.Id.EmailId(emailId),
    })
    call.data.reports.put(report.id.value, report)
    return EMPTY
  },
} satisfies Partial<Handlers>

function createAccount(call: Call, { profile }: P.Account.Account) {
  const { emailId } = call.caller()
  checkName(profile?.name)
  const email = call.data.emails.get(emailId)!
  const account = addAccount(call.data, email, call.now, profile!)
  const id = account.id!
  const event = accountEvent(call, id.value, AccountChange.Create(account))
  call.sendEvent([id.value], P.Aggregate.BootEvent.Account(event))
  const change = P.Account.EmailChange.AccountIds(P.Common.EntryChange.Insert(new P.Data.ValueId(id.value)))
  const emailEvent = new P.Account.EmailEvent({ emailId: email.id, change, ...stamp(call) })
  call.sendEvent([id.value], P.Aggregate.BootEvent.Email(emailEvent))
  // The user is connected, so the new account is online.
  const online = P.Account.ProfileChange.Online(new P.TorvelRuntime.TorvelBool(true))
  const profileEvent = new P.Account.ProfileEvent({ accountId: id, change: online, initiator: id, created: call.now })
  call.sendEvent([id.value], P.Aggregate.BootEvent.Profile(profileEvent))
  return event
}

/** Changes that are sent to everybody who sees the profile anywhere, including accounts that its owner has blocked. */
const shownToAll = new Set<P.Account.ProfileChange['is']>(['Name', 'Picture', 'State'])

/**
 * Sends a profile change to other accounts. They get only the profile event, since the account event is for its owner.
 */
export function sendProfileChange(call: Call, accountId: P.Id.AccountId, change: P.Account.ProfileChange) {
  const { initiator, created } = stamp(call)
  const event = new P.Account.ProfileEvent({ accountId, change, initiator, created })
  const others = shownToAll.has(change.is)
    ? new Set(relatedAccounts(call.data, [accountId.value]).keys())
    : presenceAudience(call.data, call.data.accounts.get(accountId.value)!)
  others.delete(accountId.value)
  call.sendEvent(others, P.Aggregate.BootEvent.Profile(event))
}

const ownChanges = new Set<P.Account.ProfileChange['is']>([
  'Cover',
  'CoverColor',
  'Description',
  'Links',
  'Name',
  'Picture',
  'State',
  'Status',
  'StatusMessage',
  'Visibility',
])

const onlyServer = () => refuse.usage('Only the server can make this change')

/** Applies a change to the account and returns the change to send to its clients. */
function apply(call: Call, account: P.Account.Account, change: P.Account.AccountChange): P.Account.AccountChange {
  if (change.IsOfKind('Profile')) changeProfile((account.profile ??= new P.Account.Profile()), change.value)
  else if (change.IsOfKind('Blocked')) changeBlocked((account.blocked ??= new P.Account.Blocked()), change.value)
  else if (change.IsOfKind('Defaults')) changeDefaults(call, account, change.value)
  else if (change.IsOfKind('GroupList')) return AccountChange.GroupList(changeGroupList(call, account, change.value))
  else if (change.IsOfKind('Groups')) changeGroups(account, change.value)
  else if (change.IsOfKind('UnreadNotificationIds')) readNotifications(call, account, change.value)
  else if (change.IsOfKind('RecentEmojiIds')) {
    const recent = new P.Account.RecentEmojiIds(change.value.values.slice(0, RECENT_EMOJIS))
    account.recentEmojiIds = recent
    return AccountChange.RecentEmojiIds(recent)
  } else if (change.IsOfKind('GroupListIdList') || change.IsOfKind('NotificationPreferences')) setField(account, change)
  else throw onlyServer()
  return change
}

function changeProfile(profile: P.Account.Profile, change: P.Account.ProfileChange) {
  if (!ownChanges.has(change.is)) throw onlyServer()
  if (change.IsOfKind('Name')) checkName(change.value)
  if (change.IsOfKind('State') && !change.value.IsOfKind('Active') && !change.value.IsOfKind('Deactivated'))
    throw refuse.usage('Clients can only activate or deactivate a profile')
  setField(profile, change)
}

/**
 * Returns the accounts for which a change affects what they see of this account: the one that it blocks or unblocks, or
 * all related accounts if its state or status changes.
 */
function affectedBy({ data }: Call, { id }: P.Account.Account, { value: change }: P.Account.AccountChange) {
  if (change instanceof P.Account.BlockedChange && change.IsOfKind('AccountIds')) return [change.value.value.value]
  if (change instanceof P.Account.ProfileChange && (change.IsOfKind('State') || change.IsOfKind('Status')))
    return [...relatedAccounts(data, [id!.value]).keys()]
  return []
}

function changeBlocked(blocked: P.Account.Blocked, change: P.Account.BlockedChange) {
  const ids = change.IsOfKind('AccountIds')
    ? (blocked.accountIds ??= new P.Id.AccountIds())
    : (blocked.groupIds ??= new P.Id.GroupIds())
  const { value: entry } = change
  ids.delete(entry.value)
  if (entry.IsOfKind('Insert')) ids.add(entry.value)
}

function changeDefaults({ data }: Call, account: P.Account.Account, change: P.Account.DefaultsChange) {
  if (!change.IsOfKind('WalletId')) throw onlyServer()
  const creator = data.wallets.get(change.value.value)?.creator
  if (!creator?.IsOfKind('AccountId') || creator.value.value !== account.id!.value)
    throw refuse.notFound('This account has no such wallet')
  setField((account.defaults ??= new P.Account.Defaults()), change)
}

function changeGroupList(call: Call, account: P.Account.Account, { groupListId, change }: P.Account.GroupListEvent) {
  const lists = (account.groupLists ??= new P.Account.GroupLists())
  if (change.IsOfKind('Create')) {
    if (groupListId.value) throw refuse.usage('A new list must not have an id, since the server assigns it')
    checkName(change.value.name)
    const id = new P.Id.GroupListId(call.data.nextId('groupList'))
    lists.add(id, change.value)
    return new P.Account.GroupListEvent(id, change)
  }
  const list = lists.get(groupListId)
  if (!list) throw refuse.notFound('No such list')
  if (change.IsOfKind('Name')) checkName(change.value)
  setField(list, change)
  return new P.Account.GroupListEvent(groupListId, change)
}

function changeGroups(account: P.Account.Account, { groupId, change }: P.Account.GroupsEvent) {
  if (!change.IsOfKind('Favorite') && !change.IsOfKind('NotificationPreferences')) throw onlyServer()
  const preferences = account.groups?.get(groupId)
  if (!preferences) throw refuse.notFound('This account is not in the group')
  setField(preferences, change)
}

function readNotifications({ data, now }: Call, account: P.Account.Account, change: P.Common.EntriesChange) {
  if (!change.IsOfKind('Remove')) throw onlyServer()
  for (const { value: id } of change.value) {
    const key: [number, number] = [account.id!.value, id]
    const notification = data.notifications.get(key)
    if (!notification || notification.read) continue
    notification.read = now
    data.notifications.put(key, notification)
  }
}
