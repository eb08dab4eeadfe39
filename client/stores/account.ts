import { defineStore } from 'pinia'
import { computed, reactive } from 'vue'
import * as P from '#protocol'
import { LazyMap } from '../containers/lazyMap.ts'
import { provideLookup } from '../model/lookup.ts'
import { Account, assertIsQualifiedAccount } from '../model/account/account.ts'
import { isFriendChangeApplied } from '../model/account/friends.ts'
import { AccountProfile } from '../model/account/profile.ts'
import { afterInitialization } from './afterInitialization.ts'
import { BoundaryBuilder, toValueIdSet } from '../requests/boundary.ts'
import { getRequester, requester, setRequester } from '../identity/requester.ts'
import { singleFlight } from '../requests/singleFlight.ts'
import { dateOf, toSecondClock } from '../util/dates.ts'
import { LocatedError, logError, UserFacingError } from '../util/errors.ts'
import { type AnyId, idValue, idValues } from '../util/ids.ts'
import { pick } from '../util/lists.ts'
import { upsertModel } from './entityStore.ts'
import { descriptionOf } from '../requests/description.ts'
import { createOnce, read, sendWithRetry } from '../requests/retry.ts'
import { changeListeners } from './changeListeners.ts'
import { pendingPictureUploads } from './pictureUploads.ts'
import { registerReset } from './resetStores.ts'

const { AccountChange, GroupListChange, ProfileChange } = P.Account
const accountIdOf = (id: AnyId) => new P.Id.AccountId(idValue(id))

/** The user's accounts, and all loaded profiles. */
export const useAccountStore = defineStore('account', () => {
  const accounts = reactive(new Map<number, Account>()) as Map<number, Account>
  const profiles = reactive(new LazyMap<number, AccountProfile>()) as LazyMap<number, AccountProfile>
  const myAccountIds = reactive(new Set<number>())
  const onlineIds = new Set<number>()

  const getAccount = (id: AnyId): Account | null => accounts.get(idValue(id)) ?? null
  const getProfile = (id: AnyId): AccountProfile | null => profiles.get(idValue(id)) ?? null
  provideLookup({ account: getAccount, profile: getProfile })

  /** ID of the account that the user currently acts as. */
  const activeAccountId = computed<number | null>(() => requester.value?.identity.accountId.value ?? null)
  const activeAccount = computed(() => (activeAccountId.value === null ? null : getAccount(activeAccountId.value)))
  const activeProfile = computed(() => (activeAccountId.value === null ? null : getProfile(activeAccountId.value)))
  const myAccounts = computed(() => pick(accounts, myAccountIds))
  const myProfiles = computed(() => pick(profiles, myAccountIds))
  const isMyActiveAccount = (id?: AnyId | null) => id != null && activeAccount.value?.id === idValue(id)
  const isOneOfMyAccounts = (id?: AnyId | null) => id != null && myAccountIds.has(idValue(id))

  function setAccount(record: P.Account.Account, user: P.User.User | null): Account {
    assertIsQualifiedAccount(record)
    const id = record.id.value
    const account = upsertModel(accounts, new Account(record, user))
    myAccountIds.add(id)
    if (record.profile) setProfile(id, record.profile)
    return account
  }
  /** Removes all accounts but the given ones, since they may have been deleted while the client was offline. */
  function retainAccounts(ids: Iterable<P.Id.AccountId>): void {
    const retained = new Set(Array.from(ids, idValue))
    for (const id of accounts.keys()) if (!retained.has(id)) accounts.delete(id)
  }
  function readProfile(id: number, record: P.Account.Profile): AccountProfile {
    const profile = new AccountProfile(id, record)
    profile.setIsOnline(onlineIds.has(id))
    return profile
  }
  const setProfile = (accountId: AnyId, record: P.Account.Profile): AccountProfile =>
    upsertModel(profiles, readProfile(idValue(accountId), record))
  /** Stores profiles, often thousands at once, and creates each model only on its first use. */
  function setProfiles(records: P.Account.Profiles): void {
    for (const [{ value: id }, record] of records)
      if (profiles.getIfCreated(id)) setProfile(id, record)
      else profiles.setFactory(id, () => readProfile(id, record))
  }
  function setOnline(accountId: AnyId): void {
    onlineIds.add(idValue(accountId))
    applyOnlineChange(accountId, true)
  }
  function setOffline(accountId: AnyId): void {
    onlineIds.delete(idValue(accountId))
    applyOnlineChange(accountId, false)
  }
  /** Marks only the given accounts as online, since others may have left while the client was offline. */
  function replaceOnlineAccounts(ids: P.Id.AccountIds): void {
    const present = new Set(idValues(ids))
    for (const id of onlineIds) if (!present.has(id)) setOffline(id)
    for (const id of present) setOnline(id)
  }
  const applyOnlineChange = (accountId: AnyId, online: boolean): void =>
    profiles.getIfCreated(idValue(accountId))?.setIsOnline(online)

  function applyAccountEvent({ accountId, change, created }: P.Account.AccountEvent): void {
    if (!accountId || !change) return
    if (change.IsOfKind('Create')) setAccount(change.value, null)
    else if (change.IsOfKind('Profile')) applyProfileChange(accountId, change.value)
    else {
      const account = getAccount(accountId)
      account?.applyChange(change)
      // The list of blocked accounts needs the profile, and profiles from a search aren't stored.
      if (change.IsOfKind('Blocked') && change.value.is === 'AccountIds' && change.value.value.is === 'Insert')
        requestProfile(change.value.value.value).catch(logError)
      if (
        change.IsOfKind('Friend') &&
        change.value.change.is === 'Accepted' &&
        change.value.friendId.IsOfKind('AccountId')
      )
        storeFriendship(account, change.value.friendId.value, dateOf(created) ?? new Date())
    }
    for (const listener of changeListeners.account) listener(accountId, change)
  }
  /** Stores the start of a friendship, which the change itself lacks, and loads the friend's profile. */
  function storeFriendship(account: Account | null, friendId: P.Id.AccountId, since: Date) {
    account?.friends.set(friendId.value, since)
    // The server returns more of a profile to friends.
    fetchProfile(friendId.value).catch(logError)
  }
  function applyProfileChange(accountId: AnyId, change: P.Account.ProfileChange): void {
    if (!change.IsOfKind('Online')) {
      getProfile(accountId)?.applyChange(change)
      // The deletion also removes the profile's pictures and texts.
      if (change.IsOfKind('State') && change.value.IsOfKind('Deleted')) fetchProfile(idValue(accountId)).catch(logError)
    } else if (change.value.value) setOnline(accountId)
    else setOffline(accountId)
  }
  /** Adds or removes an account of the signed-in email address. */
  async function applyEmailChange(emailId: AnyId, change: P.Account.EmailChange): Promise<void> {
    const mine = requester.value?.identity.emailId.value === idValue(emailId)
    if (!mine || !change.IsOfKind('AccountIds')) return
    const id = change.value.value.value
    if (change.value.is === 'Remove') accounts.delete(id)
    else if (getAccount(id)) await requestProfile(id)
    else await requestAccount(id)
  }

  /** Sends a change. `accountId` defaults to the active account, here and below. */
  async function send(change: P.Account.AccountChange, accountId?: AnyId | null): Promise<P.Account.AccountChange> {
    const id = accountId ?? activeAccount.value?.id
    if (id == null) throw new LocatedError('Account/updateAccount', 'Could not determine the account to update.')
    const input = { accountId: accountIdOf(id), change, requester: getRequester() }
    const event = await P.AccountChangeAccount(new P.Account.ChangeAccountInput(input))
    if (!event.change) throw new LocatedError('account/updateAccount', 'No change returned.')
    applyAccountEvent(event)
    return event.change
  }
  /**
   * Sends a change, and retries it after an outage. `buildChange` builds the change for each attempt, since other
   * devices may have changed the account in the meantime.
   */
  function updateAccount(
    change: P.Account.AccountChange,
    accountId?: AnyId | null,
    buildChange = () => change,
  ): Promise<P.Account.AccountChange> {
    const id = accountId ?? activeAccount.value?.id
    return sendWithRetry(() => send(buildChange(), id))
  }
  async function createAccount(name: string, visibility: P.Common.Visibility): Promise<number> {
    const profile = new P.Account.Profile({
      kind: P.Account.ProfileKind.Personal(),
      name: new P.Common.Name(name),
      state: P.Account.AccountState.Active(),
      status: P.Account.Status.Online(),
      visibility,
    })
    const account = new P.Account.Account({ created: toSecondClock(new Date()), profile })
    const input = { change: AccountChange.Create(account), requester: getRequester() }
    async function create() {
      const { change } = await P.AccountChangeAccount(new P.Account.ChangeAccountInput(input))
      if (!change?.IsOfKind('Create'))
        throw new LocatedError('Account/createAccount', "Did not receive a 'Create' event as a response.")
      return setAccount(change.value, null).id
    }
    const mine = () => Array.from(myProfiles.value, ([id, { name: given }]) => ({ id, name: given }))
    return createOnce('account', name, mine, create)
  }
  /** Creates an empty list of groups, without a position among the other lists. */
  function createGroupList(name: string, description: string): Promise<number> {
    const groupIdList = new P.Id.GroupIdList()
    const list = new P.Account.GroupList({
      description: descriptionOf(description),
      groupIdList,
      name: new P.Common.Name(name),
    })
    async function create() {
      const event = new P.Account.GroupListEvent(new P.Id.GroupListId(0), GroupListChange.Create(list))
      const made = await send(AccountChange.GroupList(event))
      if (!made.IsOfKind('GroupList'))
        throw new UserFacingError('An error occurred while trying to create this group list.')
      return made.value.groupListId.value
    }
    // Another profile may be active after a reconnect.
    const account = activeAccount.value
    return createOnce('group list', name, () => account?.groupListsById.values() ?? [], create)
  }
  const updateProfile = (change: P.Account.ProfileChange, accountId?: AnyId | null): Promise<P.Account.AccountChange> =>
    updateAccount(AccountChange.Profile(change), accountId)
  const updateGroup = (groupId: AnyId, change: P.Account.GroupsChange): Promise<P.Account.AccountChange> =>
    updateAccount(AccountChange.Groups(new P.Account.GroupsEvent(new P.Id.GroupId(idValue(groupId)), change)))

  async function updateFriendship(friendId: P.Account.FriendId, change: P.Account.FriendChange): Promise<void> {
    const input = { change, friendId, requester: getRequester() }
    const account = activeAccount.value
    const isDone = () => account !== null && isFriendChangeApplied(account, friendId, change)
    const ask = () => P.AccountChangeFriend(new P.Account.ChangeFriendInput(input))
    const event = await sendWithRetry(ask, isDone)
    if (event) applyAccountEvent(event)
  }
  async function updateEmail(emailId: AnyId, change: P.Account.EmailChange): Promise<void> {
    const input = { change, emailId: new P.Id.EmailId(idValue(emailId)), requester: getRequester() }
    await P.AccountChangeEmail(new P.Account.ChangeEmailInput(input))
  }
  async function requestOneTimeCode(email: string): Promise<void> {
    await P.AccountRequestOneTimeCode(new P.Common.EmailAddress(email))
  }

  /**
   * Returns models for search results. Updates stored profiles, since the server doesn't send the changes of strangers.
   */
  const profilesFromSearch = (found: P.Account.Profiles): AccountProfile[] =>
    Array.from(found, ([id, record]) => {
      const held = getProfile(id)
      // The user's own profiles are up to date, and may show a picture that is still uploading.
      if (held && isOneOfMyAccounts(id)) return held
      return held ? setProfile(id, record) : new AccountProfile(id.value, record)
    })
  /** Searches profiles by name, without storing them. */
  async function searchProfiles(text: string): Promise<AccountProfile[]> {
    const profileSearch = P.Account.ProfileSearch.Name(new P.Common.Name(text))
    const input = { boundary: BoundaryBuilder.All(), profileSearch, requester: getRequester() }
    const found = await read(P.AccountSearchProfiles, new P.Account.SearchProfilesInput(input))
    return Array.from(found, ([{ value: id }, record]) => new AccountProfile(id, record))
  }
  const fetchAccount = singleFlight(async (id: number) => {
    const [record] = (await read(P.AccountGetAccounts, new P.Auth.EntryRequest(toValueIdSet([id]), getRequester())))
      .values
    return record ? setAccount(record, null) : null
  })
  const requestAccount = async (id: AnyId): Promise<Account | null> => getAccount(id) ?? fetchAccount(idValue(id))
  const fetchProfile = singleFlight(async (id: number) => {
    const [record] = (await read(P.AccountGetProfiles, BoundaryBuilder.At(id))).values()
    return record ? setProfile(id, record) : null
  })
  const requestProfile = (id: AnyId): Promise<AccountProfile | null> =>
    afterInitialization(() => getProfile(id) ?? fetchProfile(idValue(id)))
  /** Reloads a stored profile, since the server doesn't send the changes of strangers. */
  async function refreshProfile(id: AnyId): Promise<void> {
    if (getProfile(id) && !isOneOfMyAccounts(id)) await fetchProfile(idValue(id))
  }

  function selectProfile({ accountId }: { accountId: number }): void {
    if (!requester.value)
      throw new LocatedError('account/selectProfile', "Requester isn't set; user appears to be unauthenticated.")
    setRequester(getRequester(accountId))
  }
  /** Keeps the current account for the whole upload, since another one may be active at its end. */
  function uploads() {
    const accountId = activeAccountId.value
    return pendingPictureUploads(getProfile, {
      onCoverUpload: uuid => updateProfile(ProfileChange.Cover(uuid), accountId),
      onProfilePictureUpload: uuid => updateProfile(ProfileChange.Picture(uuid), accountId),
    })
  }
  const updateCover = (accountId: AnyId, file: File) => uploads().updateCover(accountId, file)
  const updateProfilePicture = (accountId: AnyId, file: File) => uploads().updateProfilePicture(accountId, file)

  function $reset() {
    for (const held of [accounts, profiles, myAccountIds, onlineIds]) held.clear()
  }
  return {
    accounts,
    profiles,
    myAccountIds,
    activeAccountId,
    activeAccount,
    activeProfile,
    myAccounts,
    myProfiles,
    getAccount,
    getProfile,
    isMyActiveAccount,
    isOneOfMyAccounts,
    setAccount,
    retainAccounts,
    setProfile,
    setProfiles,
    setOnline,
    setOffline,
    replaceOnlineAccounts,
    applyOnlineChange,
    applyAccountEvent,
    applyEmailChange,
    applyProfileChange,
    updateAccount,
    createAccount,
    createGroupList,
    updateProfile,
    updateGroup,
    updateFriendship,
    updateEmail,
    requestOneTimeCode,
    profilesFromSearch,
    searchProfiles,
    requestAccount,
    requestProfile,
    refreshProfile,
    selectProfile,
    updateCover,
    updateProfilePicture,
    $reset,
  }
})

registerReset('newSession', useAccountStore)
