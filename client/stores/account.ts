import { defineStore } from 'pinia'
import { computed, reactive } from 'vue'
import type * as P from '#protocol'
import { provideLookup } from '../lookup.ts'
import type { Account } from '../model/account/account.ts'
import type { AccountProfile } from '../model/account/profile.ts'
import { unbuilt } from '../unbuilt.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { pick } from '../util/lists.ts'
import { useAuthStore } from './auth.ts'
import type { PictureUploads } from './pictureUploads.ts'

/** The user's accounts, and the profile of everybody whom the page has met. */
export const useAccountStore = defineStore('account', () => {
  const accounts = reactive(new Map<number, Account>()) as Map<number, Account>
  const profiles = reactive(new Map<number, AccountProfile>()) as Map<number, AccountProfile>
  const myAccountIds = reactive(new Set<number>())
  const onlineIds = new Set<number>()

  const getAccount = (id: AnyId): Account | null => accounts.get(idValue(id)) ?? null
  const getProfile = (id: AnyId): AccountProfile | null => profiles.get(idValue(id)) ?? null
  provideLookup({ account: getAccount, profile: getProfile })

  /** The one that the user acts as. */
  const activeAccountId = computed<number | null>(() => useAuthStore().requester?.identity.accountId.value ?? null)
  const activeAccount = computed(() => (activeAccountId.value === null ? null : getAccount(activeAccountId.value)))
  const activeProfile = computed(() => (activeAccountId.value === null ? null : getProfile(activeAccountId.value)))
  const myAccounts = computed(() => pick(accounts, myAccountIds))
  const myProfiles = computed(() => pick(profiles, myAccountIds))
  const isMyActiveAccount = (id?: AnyId | null) => id != null && activeAccount.value?.id === idValue(id)
  const isOneOfMyAccounts = (id?: AnyId | null) => id != null && myAccountIds.has(idValue(id))

  const setAccount: (record: P.Account.Account, user: P.User.User | null) => Account = unbuilt
  const setProfile: (accountId: AnyId, record: P.Account.Profile) => AccountProfile = unbuilt
  const setOnline: (accountId: AnyId) => void = unbuilt
  const setOffline: (accountId: AnyId) => void = unbuilt
  const applyOnlineChange: (accountId: AnyId, online: boolean) => void = unbuilt

  const applyAccountEvent: (event: P.Account.AccountEvent) => void = unbuilt
  const applyEmailChange: (emailId: AnyId, change: P.Account.EmailChange) => Promise<void> = unbuilt
  const applyProfileChange: (accountId: AnyId, change: P.Account.ProfileChange) => void = unbuilt

  /** Without an account, the active one is meant here and below. */
  const updateAccount: (change: P.Account.AccountChange, accountId?: AnyId | null) => Promise<P.Account.AccountChange> =
    unbuilt
  const createAccount: (name: string, visibility: P.Common.Visibility) => Promise<number> = unbuilt
  const updateProfile: (change: P.Account.ProfileChange, accountId?: AnyId | null) => Promise<P.Account.AccountChange> =
    unbuilt
  const updateGroup: (groupId: AnyId, change: P.Account.GroupsChange) => Promise<P.Account.AccountChange> = unbuilt
  const updateFriendship: (friendId: P.Account.FriendId, change: P.Account.FriendChange) => Promise<void> = unbuilt
  const updateEmail: (emailId: AnyId, change: P.Account.EmailChange) => Promise<void> = unbuilt
  const requestOneTimeCode: (email: string) => Promise<void> = unbuilt
  const searchProfiles: (text: string) => Promise<AccountProfile[]> = unbuilt
  const requestAccount: (id: AnyId) => Promise<Account | null> = unbuilt
  const requestProfile: (id: AnyId) => Promise<AccountProfile | null> = unbuilt
  const selectProfile: (profile: { accountId: number }) => void = unbuilt
  const updateCover: PictureUploads['updateCover'] = unbuilt
  const updateProfilePicture: PictureUploads['updateProfilePicture'] = unbuilt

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
    setProfile,
    setOnline,
    setOffline,
    applyOnlineChange,
    applyAccountEvent,
    applyEmailChange,
    applyProfileChange,
    updateAccount,
    createAccount,
    updateProfile,
    updateGroup,
    updateFriendship,
    updateEmail,
    requestOneTimeCode,
    searchProfiles,
    requestAccount,
    requestProfile,
    selectProfile,
    updateCover,
    updateProfilePicture,
    $reset,
  }
})
