import { defineStore } from 'pinia'
import { computed, reactive, ref, watch } from 'vue'
import * as P from '#protocol'
import { COVER_SIZES, PROFILE_PICTURE_SIZE } from '../images.ts'
import { provideLookup } from '../model/lookup.ts'
import { assertAccount } from '../model/account/account.ts'
import { buildDefaultGroup } from '../model/group/defaultGroup.ts'
import { assertIsQualifiedGroup, Group } from '../model/group/group.ts'
import { GroupProfile } from '../model/group/profile.ts'
import { isGroup } from '../model/owner.ts'
import { BoundaryBuilder, toValueIdSet } from '../requests/boundary.ts'
import { imageLoader } from '../requests/imageLoader.ts'
import { getRequester } from '../identity/requester.ts'
import { singleFlight } from '../requests/singleFlight.ts'
import { LocatedError, logError } from '../util/errors.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { filterMap, pick } from '../util/lists.ts'
import { useAccountStore } from './account.ts'
import { requireIdAndChange, upsertModel } from './entityStore.ts'
import { descriptionOf } from '../requests/description.ts'
import { groupChatStorePart, groupIdOf } from './group/chat.ts'
import { createOnce, read, sendWithRetry } from '../requests/retry.ts'
import { changeListeners } from './changeListeners.ts'
import { pendingPictureUploads } from './pictureUploads.ts'
import { registerReset } from './resetStores.ts'

const { GroupChange, ProfileChange, RoleChange } = P.Group

/** Order of a group's members. */
export enum MembershipView {
  ByOnlineStatus = 0,
  ByRole = 1,
}

export const useGroupStore = defineStore('group', () => {
  const groups = reactive(new Map<number, Group>()) as Map<number, Group>
  const groupProfiles = reactive(new Map<number, GroupProfile>()) as Map<number, GroupProfile>
  const chat = groupChatStorePart()

  // State shared by the list of groups and the lists of members.
  const draggedGroup = ref<number | null>(null)
  const editingGroups = ref(false)
  const groupMembershipView = ref(MembershipView.ByOnlineStatus)

  const getGroup = (id: AnyId): Group | null => groups.get(idValue(id)) ?? null
  const getGroupProfile = (id: AnyId): GroupProfile | null => groupProfiles.get(idValue(id)) ?? null
  const myGroups = computed(() => pick(groups, useAccountStore().activeAccount?.groupIds ?? []))
  provideLookup({ group: getGroup })

  function setGroup(record: P.Group.Group): Group {
    assertIsQualifiedGroup(record)
    const group = upsertModel(groups, new Group(record))
    setGroupProfile(record.id, record.profile)
    return group
  }
  function setGroupProfile(id: P.Id.GroupId, record: P.Group.Profile): GroupProfile {
    const profile = new GroupProfile(id, record)
    const { cover, profilePicture } = profile
    if (profilePicture.hasPicture()) imageLoader.loadImage(profilePicture.getSource(PROFILE_PICTURE_SIZE))
    if (cover.hasPicture()) imageLoader.loadImage(filterMap(COVER_SIZES, size => cover.getSource(size)))
    return upsertModel(groupProfiles, profile)
  }

  /**
   * IDs of all groups of the user's accounts. The store removes a group that the user leaves, since the server no
   * longer sends its changes.
   */
  const joinedIds = computed(
    () => new Set([...useAccountStore().myAccounts.values()].flatMap(({ groupIds }) => [...groupIds])),
  )
  watch(joinedIds, (joined, before) => {
    for (const id of before) if (!joined.has(id)) unloadGroup(id)
  })
  /** Removes a group and its messages, but not its profile, which other parts of the page may still show. */
  function unloadGroup(id: number) {
    groups.delete(id)
    chat.operations.unloadChat(id)
  }

  function applyGroupChange({ groupId, change }: P.Group.GroupEvent): void {
    if (!groupId || !change) {
      logError(new LocatedError('Group/applyGroupChange', 'Event lacks required fields.'))
      return
    }
    const follow = () => getGroup(groupId)?.applyChange(change)
    change.Match({
      Create: record => void setGroup(record),
      Attachments: follow,
      Creatables: follow,
      Member({ accountId, change: { is } }) {
        follow()
        // The server returns more of a profile to fellow members than to invited users.
        if (is === 'Accepted') useAccountStore().refreshProfile(accountId).catch(logError)
      },
      Role: follow,
      Chat(event) {
        chat.operations.applyChatEvent(groupId, event)
        follow()
      },
      Library: follow,
      Profile: profileChange => getGroupProfile(groupId)?.applyChange(profileChange),
      Creatable() {},
      Post() {},
    })
    for (const listener of changeListeners.group) listener(groupId, change)
  }

  /** Sends a change, and applies the event that the server returns. */
  async function send(
    location: string,
    change: P.Group.GroupChange,
    groupId?: AnyId,
    requester: P.Auth.Requester = getRequester(),
  ) {
    const input = { groupId: groupId === undefined ? undefined : groupIdOf(groupId), change, requester }
    const event = await P.GroupChangeGroup(new P.Group.ChangeGroupInput(input))
    const result = requireIdAndChange(event, 'groupId', location)
    applyGroupChange(event)
    return result
  }
  async function createGroup(
    name: string,
    visibility: P.Common.Visibility,
    description: string,
    { onCreate }: { onCreate?(groupId: number): void | Promise<void> } = {},
  ): Promise<number> {
    const group = buildDefaultGroup(getRequester().identity.accountId, name, description, visibility)
    // Another profile may be active after a reconnect.
    const { activeAccount: account } = useAccountStore()
    const mine = () => pick(groupProfiles, account?.groupIds ?? []).values()
    const create = async () => (await send('Group/createGroup', GroupChange.Create(group))).id.value
    const id = await createOnce('group', name, mine, create)
    await onCreate?.(id)
    return id
  }
  /**
   * Sends a change, and retries it after an outage. `buildChange` builds the change for each attempt, since others may
   * have changed the group in the meantime. Retries keep the requester, even if another profile is active by then.
   */
  async function updateGroup(
    groupId: AnyId,
    change: P.Group.GroupChange,
    buildChange = () => change,
    requester: P.Auth.Requester = getRequester(),
  ): Promise<P.Group.GroupChange> {
    return (await sendWithRetry(() => send('Group/updateGroup', buildChange(), groupId, requester))).change
  }
  async function updateMember(accountId: AnyId, groupId: AnyId, change: P.Group.MemberChange): Promise<void> {
    const memberAccountId = new P.Id.AccountId(idValue(accountId))
    const input = { groupId: groupIdOf(groupId), change, memberAccountId, requester: getRequester() }
    const member = () => getGroup(groupId)?.members.getMember(accountId)
    const roleBefore = member()?.roleId
    function isDone() {
      const now = member()
      if (change.IsOfKind('Accepted')) return now?.isInvited === false
      if (change.IsOfKind('Invited')) return !!now
      // Any other role than before counts as done, since somebody may have assigned it later.
      return change.IsOfKind('Role') ? now?.roleId !== roleBefore : !now
    }
    const send = () => P.GroupChangeMember(new P.Group.ChangeMemberInput(input))
    const event = await sendWithRetry(send, isDone)
    if (event) applyGroupChange(event)
  }

  const roleChange = (roleId: AnyId, change: P.Group.RoleChange) =>
    GroupChange.Role(new P.Group.RoleEvent(new P.Id.RoleId(idValue(roleId)), change))
  const updateRole = (groupId: AnyId, roleId: AnyId, change: P.Group.RoleChange) =>
    updateGroup(groupId, roleChange(roleId, change))
  async function createRole(groupId: AnyId, name: string, description?: string | null): Promise<number> {
    const role = new P.Group.Role({
      name: new P.Common.Name(name),
      description: descriptionOf(description),
    })
    async function create() {
      const { change } = await send('Group/updateGroup', roleChange(0, RoleChange.Create(role)), groupId)
      if (!change.IsOfKind('Role')) throw new LocatedError('Group/createRole', 'No role id returned.')
      return change.value.roleId.value
    }
    return createOnce(`role ${idValue(groupId)}`, name, () => getGroup(groupId)?.members.roles.values() ?? [], create)
  }
  /** Sends the changes one after the other, and stops at the first failure. */
  async function changeRole(
    groupId: AnyId,
    roleId: AnyId,
    { description, name, state }: { description?: string; name?: string; state?: P.Common.State },
  ): Promise<void> {
    if (description !== undefined)
      await updateRole(groupId, roleId, RoleChange.Description(new P.Common.Description(description)))
    if (name !== undefined) await updateRole(groupId, roleId, RoleChange.Name(new P.Common.Name(name)))
    if (state) await updateRole(groupId, roleId, RoleChange.State(state))
  }

  async function setFavorite(group: Group | AnyId, favorite: boolean) {
    const { activeAccount, updateGroup: updateMembership } = useAccountStore()
    assertAccount(activeAccount)
    const change = P.Account.GroupsChange.Favorite(new P.TorvelRuntime.TorvelBool(favorite))
    await updateMembership(isGroup(group) ? group.id : group, change)
  }
  const favoriteGroup = (group: Group | AnyId): Promise<void> => setFavorite(group, true)
  const unfavoriteGroup = (group: Group | AnyId): Promise<void> => setFavorite(group, false)

  const fetchGroup = singleFlight(async (id: number) => {
    // Only members may read a group, so send the request as an account that belongs to it.
    const member = [...useAccountStore().myAccounts.values()].find(({ groupIds }) => groupIds.has(id))
    const request = new P.Auth.EntryRequest(toValueIdSet([id]), getRequester(member?.id))
    const [record] = (await read(P.GroupGetGroups, request)).values
    return record ? setGroup(record) : null
  })
  const requestGroup = async (id: AnyId): Promise<Group | null> => getGroup(id) ?? fetchGroup(idValue(id))
  const fetchGroupProfile = singleFlight(async (id: number) => {
    const [record] = (await read(P.GroupGetProfiles, BoundaryBuilder.Random([id]))).values()
    return record ? setGroupProfile(groupIdOf(id), record) : null
  })
  const requestGroupProfile = async (id: AnyId): Promise<GroupProfile | null> =>
    getGroupProfile(id) ?? fetchGroupProfile(idValue(id))

  /** Keeps the current account for the whole upload, since another one may be active at its end. */
  function uploads() {
    const accountId = useAccountStore().activeAccountId ?? undefined
    const update = (groupId: AnyId, change: P.Group.ProfileChange) =>
      updateGroup(groupId, GroupChange.Profile(change), undefined, getRequester(accountId))
    return pendingPictureUploads(getGroupProfile, {
      onCoverUpload: (uuid, groupId) => update(groupId, ProfileChange.Cover(uuid)),
      onProfilePictureUpload: (uuid, groupId) => update(groupId, ProfileChange.Picture(uuid)),
    })
  }
  const updateCover = (groupId: AnyId, file: File) => uploads().updateCover(groupId, file)
  const updateProfilePicture = (groupId: AnyId, file: File) => uploads().updateProfilePicture(groupId, file)

  function $reset() {
    groups.clear()
    groupProfiles.clear()
    chat.$reset()
  }
  return {
    groups,
    groupProfiles,
    draggedGroup,
    editingGroups,
    groupMembershipView,
    getGroup,
    getGroupProfile,
    myGroups,
    setGroup,
    applyGroupChange,
    createGroup,
    updateGroup,
    updateMember,
    createRole,
    changeRole,
    favoriteGroup,
    unfavoriteGroup,
    requestGroup,
    requestGroupProfile,
    updateCover,
    updateProfilePicture,
    ...chat.operations,
    $reset,
  }
})

registerReset('newSession', useGroupStore)
changeListeners.account.add((_, change) => {
  if (!change.IsOfKind('Groups') || change.value.change.is === 'Remove') return
  const { getGroup, requestGroup } = useGroupStore()
  if (!getGroup(change.value.groupId)) requestGroup(change.value.groupId).catch(logError)
})
