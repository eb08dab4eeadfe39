import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { callContext } from '../seed/callContext.ts'
import { addPicture } from '../seed/pictures.ts'
import { digestOf, mailedLinkParams, PASSWORD, Person, startTestServer, type TestServer } from '../testing.ts'

const { EmailChange, EmailState, FriendAcceptance, FriendChange, FriendId, InviteRole } = P.Account
const { MemberChange } = P.Group

let server: TestServer
beforeAll(async () => void (server = await startTestServer()))
afterAll(() => server.close())

const deletion = (token = '') => EmailChange.State(EmailState.DeletionPending(new P.Auth.Token(token)))
const requestDeletion = (who: Person) =>
  who.call(
    'AccountChangeEmail',
    new P.Account.ChangeEmailInput({ emailId: who.requester.identity!.emailId, change: deletion() }),
  )
const signIn = async (address: string) =>
  Person.signIn(await server.connect(), address, P.Account.SignInKind.Password(digestOf(PASSWORD)))

async function newGroup(owner: Person, ...members: Person[]) {
  const roles = new P.Group.Roles([
    [new P.Id.RoleId(0), new P.Group.Role({ permissions: P.Permission.GroupPermissions.All() })],
    [new P.Id.RoleId(1), new P.Group.Role()],
  ])
  const profile = new P.Group.Profile({ name: new P.Common.Name('Garden') })
  const change = P.Group.GroupChange.Create(new P.Group.Group({ profile, roles }))
  const { groupId } = await owner.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ change }))
  for (const member of members) {
    const invited = new P.Group.Member({ roleId: new P.Id.RoleId(1) })
    await owner.changeMember(groupId, member, MemberChange.Invited(invited))
    await member.changeMember(groupId, member, MemberChange.Accepted())
  }
  return groupId!
}

test('locks an account when its deletion is requested, and deletes it when the mailed link is opened', async () => {
  const [ann, bob, cat] = await Promise.all([server.newPerson('Ann'), server.newPerson('Bob'), server.newPerson('Cat')])
  const phone = await signIn(ann.address)
  await ann.changeFriend(FriendId.AccountId(bob.accountId), FriendChange.Invited(InviteRole.Sender()))
  await bob.changeFriend(FriendId.AccountId(ann.accountId), FriendChange.Accepted(FriendAcceptance.Account()))
  await ann.changeFriend(FriendId.AccountId(cat.accountId), FriendChange.Invited(InviteRole.Sender()))
  const shared = await newGroup(ann, bob)
  const alone = await newGroup(ann)

  const otherWindow = await server.connect()
  await otherWindow.call('AggregateBoot', ann.requester)

  await requestDeletion(ann)
  for (const { socket } of [phone.client, otherWindow])
    await vi.waitFor(() => expect(socket.readyState).toBe(socket.CLOSED))
  await expect(ann.call('AccountPing', ann.requester)).rejects.toMatchObject({
    value: { status: { is: 'Unauthenticated' } },
  })
  await ann.call('AccountSignOut', ann.requester)
  await expect(signIn(ann.address)).rejects.toMatchObject({ is: 'Message' })
  await bob.boot()
  expect(bob.baseline.profiles!.get(ann.accountId)).toMatchObject({ name: { value: 'Ann' } })

  const visitor = await server.connect()
  const confirm = (token: string) =>
    visitor.call('AccountChangeEmail', new P.Account.ChangeEmailInput({ change: deletion(token) }))
  await expect(confirm('guessed')).rejects.toMatchObject({ is: 'Message' })
  const token = (await mailedLinkParams(server, ann.address)).get('token')!
  expect((await confirm(token)).change).toEqual(EmailChange.State(EmailState.Deleted()))
  await expect(confirm(token)).rejects.toMatchObject({ is: 'Message' })

  await bob.boot()
  await cat.boot()
  const [bobs, cats] = [bob, cat].map(who => who.baseline.accountMap!.get(who.accountId)!)
  expect([bobs!.friends!.size, cats!.friends!.size]).toEqual([0, 0])
  const group = bob.baseline.groups!.values.find(({ id }) => id!.value === shared.value)!
  expect([...group.members!]).toMatchObject([[bob.accountId, { roleId: { value: 0 } }]])
  const boundary = P.Data.Boundary.At(new P.Data.ValueId(alone.value))
  expect((await bob.call('GroupGetProfiles', boundary)).size).toBe(0)

  // The address can be used again for a new account.
  const another = await Person.signUp(server, 'Ann')
  expect(another.accountId).not.toEqual(ann.accountId)
  const wanted = P.Data.Boundary.At(new P.Data.ValueId(ann.accountId.value))
  expect([...(await another.call('AccountGetProfiles', wanted)).values()]).toMatchObject([{ state: { is: 'Deleted' } }])
})

test('deletes the pictures of a deleted account, except those that groups use', async () => {
  const [gil, hal] = [await server.newPerson('Gil'), await server.newPerson('Hal')]
  const groupId = await newGroup(gil, hal)
  const add = (who: Person) =>
    server.data.transaction(() =>
      addPicture(
        callContext(server.data, who.accountId.value, '0'),
        P.Auth.Creator.AccountId(who.accountId),
        'Me',
        '<svg/>',
      ),
    )
  const [own, unused, ofGroup, ofHal] = [add(gil), add(gil), add(gil), add(hal)]
  const picture = P.Account.AccountChange.Profile(P.Account.ProfileChange.Picture(own))
  await gil.call(
    'AccountChangeAccount',
    new P.Account.ChangeAccountInput({ accountId: gil.accountId, change: picture }),
  )
  const change = P.Group.GroupChange.Profile(P.Group.ProfileChange.Cover(ofGroup))
  await gil.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ groupId, change }))

  await requestDeletion(gil)
  const confirmed = deletion((await mailedLinkParams(server, gil.address)).get('token')!)
  await hal.call('AccountChangeEmail', new P.Account.ChangeEmailInput({ change: confirmed }))
  const statuses = [own, unused, ofGroup, ofHal].map(async uuid => {
    return (await fetch(`${server.address}/assets/staging/${uuid.value}`)).status
  })
  expect(await Promise.all(statuses)).toEqual([404, 404, 200, 200])
})

test('includes the names of blocked accounts in the baseline', async () => {
  const [eva, fay] = [await server.newPerson('Eva'), await server.newPerson('Fay')]
  const change = P.Account.AccountChange.Blocked(
    P.Account.BlockedChange.AccountIds(P.Common.EntryChange.Insert(fay.accountId)),
  )
  await eva.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId: eva.accountId, change }))
  await eva.boot()
  expect(eva.baseline.profiles!.get(fay.accountId)?.name?.value).toBe('Fay')
})
