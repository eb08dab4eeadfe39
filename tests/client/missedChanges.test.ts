import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { GroupChatHandler } from '#client/chat/groupHandler.ts'
import { buildDefaultGroup } from '#client/model/group/defaultGroup.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useCommerceStore } from '#client/stores/commerce.ts'
import { useConnectionStore } from '#client/session/connection.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { type Person, startTestServer, type TestServer } from '#server/testing.ts'
import { closeClient, openClientOf, setChatRoute } from './client.ts'
import { sendMessageAs } from './messages.ts'

const { GroupChange, MemberChange, RoleChange } = P.Group
const roleId = new P.Id.RoleId(1)

let server: TestServer
/** The user on a second device. */
let otherDevice: Person
let friend: Person
beforeAll(async () => {
  server = await startTestServer()
  friend = await server.newPerson('Bruno')
  ;({ otherDevice } = await openClientOf(server, 'Ada'))
})
afterAll(async () => {
  closeClient()
  await server.close()
})

/** Runs `act` while the client is disconnected, and then reconnects it. */
async function whileDisconnected(act: () => Promise<unknown>) {
  const connection = useConnectionStore()
  connection.handlePlatformBlur()
  await act()
  connection.isPaused = true
  await connection.handlePlatformFocus()
}

const changeGroup = (groupId: P.Id.GroupId, change: P.Group.GroupChange) =>
  friend.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ groupId, change }))
const rename = (groupId: P.Id.GroupId, name: string) =>
  changeGroup(groupId, GroupChange.Role(new P.Group.RoleEvent(roleId, RoleChange.Name(new P.Common.Name(name)))))

async function join(groupId: P.Id.GroupId) {
  await friend.changeMember(groupId, otherDevice, MemberChange.Invited(new P.Group.Member({ roleId })))
  await otherDevice.changeMember(groupId, otherDevice, MemberChange.Accepted())
  const { getGroup } = useGroupStore()
  await vi.waitFor(() => expect(getGroup(groupId)?.members.getMember(otherDevice.accountId)?.isInvited).toBe(false))
  return getGroup(groupId)!
}
/** Creates a group of the friend with one message, joins it as the user, and loads its chat. */
async function joinedGroup(name: string) {
  const record = buildDefaultGroup(friend.accountId, name, '', P.Common.Visibility.Private())
  const { groupId } = await friend.call(
    'GroupChangeGroup',
    new P.Group.ChangeGroupInput({ change: GroupChange.Create(record) }),
  )
  await sendMessageAs(friend, groupId!.value, 'Hello')
  const group = await join(groupId!)
  const chat = new GroupChatHandler(group)
  await chat.loadMessages()
  chat.setLoaded()
  expect(chat.loadedMessages).toHaveLength(1)
  return { chat, group, groupId: groupId! }
}

test('a group that the user rejoins is loaded again with its current data', async () => {
  const { chat, groupId } = await joinedGroup('Pixels')
  const { getGroup, getGroupProfile } = useGroupStore()
  await friend.changeMember(groupId, otherDevice, MemberChange.Removed())
  await vi.waitFor(() => expect(getGroup(groupId)).toBeNull())
  expect([chat.hasLoaded, chat.loadedMessages, getGroupProfile(groupId)?.name]).toEqual([false, [], 'Pixels'])

  await rename(groupId, 'Painter')
  const name = P.Group.ProfileChange.Name(new P.Common.Name('Voxels'))
  await changeGroup(groupId, GroupChange.Profile(name))
  const group = await join(groupId)
  expect([group.members.getRole(roleId)?.name, getGroupProfile(groupId)?.name]).toEqual(['Painter', 'Voxels'])
})

test('after an outage the open group is updated, and groups without the user are removed', async () => {
  const [kept, closed, lost] = [await joinedGroup('Kept'), await joinedGroup('Closed'), await joinedGroup('Lost')]
  const role = kept.group.members.getRole(roleId)!
  const me = useAccountStore().activeProfile!
  setChatRoute(kept.groupId)
  await whileDisconnected(async () => {
    await rename(kept.groupId, 'Painter')
    await friend.changeMember(lost.groupId, otherDevice, MemberChange.Removed())
    const status = P.Account.ProfileChange.StatusMessage(new P.TorvelRuntime.TorvelString('Away'))
    const change = P.Account.AccountChange.Profile(status)
    const { accountId } = otherDevice
    await otherDevice.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId, change }))
  })
  await vi.waitFor(() => expect([role.name, me.statusMessage]).toEqual(['Painter', 'Away']))
  await vi.waitFor(() => expect(useGroupStore().getGroup(lost.groupId)).toBeNull())
  expect([kept.chat.loadedMessages.length, lost.chat.loadedMessages.length]).toEqual([1, 0])
  // This chat wasn't open, so it is loaded again when it is next opened.
  expect(closed.chat.hasLoaded).toBe(false)

  await rename(kept.groupId, 'Sculptor')
  await vi.waitFor(() => expect(role.name).toBe('Sculptor'))
})

test('wallets and libraries in the store are reloaded after an outage', async () => {
  const commerce = useCommerceStore()
  const me = useAccountStore().activeAccount!
  const walletId = new P.Id.WalletId(await commerce.createWallet(me, 'Purse'))
  const library = await commerce.createLibrary(me)
  await commerce.requestMyWallets()
  const name = new P.Common.Name('Savings')
  await whileDisconnected(async () => {
    const wallet = new P.Commerce.ChangeWalletInput({ walletId, change: P.Commerce.WalletChange.Name(name) })
    await otherDevice.call('CommerceChangeWallet', wallet)
    const change = P.Commerce.LibraryChange.Name(name)
    await otherDevice.call(
      'CommerceChangeLibrary',
      new P.Commerce.ChangeLibraryInput({ libraryId: library.torvelId, change }),
    )
  })
  await vi.waitFor(() => expect([commerce.getWallet(walletId)?.name, library.name]).toEqual(['Savings', 'Savings']))
})

test('a group library is reloaded when the user regains access to it', async () => {
  const { group, groupId } = await joinedGroup('Readers')
  const commerce = useCommerceStore()
  const changeLibrary = (input: ConstructorParameters<typeof P.Commerce.ChangeLibraryInput>[0]) =>
    friend.call('CommerceChangeLibrary', new P.Commerce.ChangeLibraryInput(input))
  const creator = P.Auth.Creator.GroupId(groupId)
  const created = P.Commerce.LibraryChange.Create(new P.Commerce.Library({ creator }))
  const { libraryId } = await changeLibrary({ change: created })
  await vi.waitFor(() => expect(group.libraryId).toBe(libraryId!.value))
  const see = async () => (await commerce.ensureEntityLibrary(group))[0]?.name
  expect(await see()).toBe('')

  const giveRole = (id: number) => friend.changeMember(groupId, otherDevice, MemberChange.Role(new P.Id.RoleId(id)))
  const { Random } = P.Permission.GroupPermissions
  const nothing = RoleChange.Permissions(Random(new P.Permission.GroupPermissionSet()))
  await changeGroup(groupId, GroupChange.Role(new P.Group.RoleEvent(new P.Id.RoleId(2), nothing)))
  await giveRole(2)
  await vi.waitFor(() => expect(commerce.getEntityLibrary(group)).toBeNull())
  await changeLibrary({ libraryId, change: P.Commerce.LibraryChange.Name(new P.Common.Name('Novels')) })
  await giveRole(1)
  await vi.waitFor(async () => expect(await see()).toBe('Novels'))
})

test("a canceled friend request disappears from the recipient's list", async () => {
  const { friendRequests } = useAccountStore().activeAccount!
  const { Cancelled, Invited } = P.Account.FriendChange
  const me = P.Account.FriendId.AccountId(otherDevice.accountId)
  await friend.changeFriend(me, Invited(P.Account.InviteRole.Sender()))
  await vi.waitFor(() => expect([...friendRequests]).toEqual([friend.accountId.value]))
  await friend.changeFriend(me, Cancelled())
  await vi.waitFor(() => expect([...friendRequests]).toEqual([]))
})
