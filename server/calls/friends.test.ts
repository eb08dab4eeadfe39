import { afterAll, beforeAll, expect, test } from 'vitest'
import * as P from '#protocol'
import { mailedLinkParams, Person, signUpInput, startTestServer, type TestServer } from '../testing.ts'

const { FriendAcceptance, FriendChange, FriendId, InviteRole } = P.Account

let server: TestServer
beforeAll(async () => void (server = await startTestServer()))
afterAll(() => server.close())

const idOf = (person: Person) => FriendId.AccountId(person.accountId)
/** Waits for the next friend event on a person's stream. */
const heard = (person: Person) =>
  person.client.event(event => {
    if (!event.IsOfKind('Account')) return
    const { change }: P.Account.AccountEvent = event.value
    return change!.IsOfKind('Friend') && change!.value
  })
const notified = (person: Person) =>
  person.client.event(event => event.IsOfKind('Notification') && event.value.notification)
const friendsOf = async (person: Person) => {
  await person.boot()
  const { friends } = person.baseline.accountMap!.get(person.accountId)!
  return [...friends!].map(([id, { state }]) => [id, state!.is])
}

test('makes two accounts friends when an invitation is accepted, and shows each that the other is online', async () => {
  const ann = await server.newPerson('Ann')
  const bob = await server.newPerson('Bob')
  await ann.changeFriend(idOf(bob), FriendChange.Invited(InviteRole.Sender()))
  expect(await heard(bob)).toEqual(new P.Account.FriendEvent(idOf(ann), FriendChange.Invited(InviteRole.Receiver())))
  expect((await notified(bob)).level).toEqual(P.Account.NotificationLevel.App())
  await heard(ann)

  const accepted = FriendChange.Accepted(FriendAcceptance.Account())
  await bob.changeFriend(idOf(ann), accepted)
  expect(await heard(ann)).toEqual(new P.Account.FriendEvent(idOf(bob), accepted))
  expect(await friendsOf(ann)).toEqual([[idOf(bob), 'Active']])
  expect(await friendsOf(bob)).toEqual([[idOf(ann), 'Active']])
  expect(ann.baseline.online!.has(bob.accountId)).toBe(true)
  expect([...ann.baseline.profiles!.keys()]).toEqual([bob.accountId])

  await ann.changeFriend(idOf(bob), FriendChange.Unfriended())
  expect(await friendsOf(bob)).toEqual([])
})

test('activates an invited address immediately through the mailed link, with a friend request', async () => {
  const cat = await server.newPerson('Cat')
  const address = FriendId.EmailAddress(new P.Common.EmailAddress('dan@example.org'))
  await cat.changeFriend(address, FriendChange.Invited(InviteRole.Sender()))
  await heard(cat)
  const link = await mailedLinkParams(server, 'dan@example.org')
  const activateToken = new P.Auth.Token(link.get('token')!)
  const friendAccountId = new P.Id.AccountId(Number(link.get('friend')))

  const client = await server.connect()
  const stranger = signUpInput('eve@example.org', 'Eve', { activateToken, friendAccountId })
  const { value: device } = await client.call('AccountSignUp', stranger)
  expect(device, 'the link proves no other address').toBeInstanceOf(P.Auth.DeviceCredentials)
  const { friendId: eve, change } = await heard(cat)
  expect(change).toEqual(FriendChange.Invited(InviteRole.Receiver()))

  const invited = signUpInput('dan@example.org', 'Dan', { activateToken, friendAccountId })
  const { value: requester } = await client.call('AccountSignUp', invited)
  if (!(requester instanceof P.Auth.Requester)) throw new Error('The link proves the address')

  const dan = requester.identity!.accountId!
  expect(await heard(cat)).toEqual(new P.Account.FriendEvent(address, FriendChange.Cancelled()))
  expect((await heard(cat)).friendId).toEqual(FriendId.AccountId(dan))
  expect(await friendsOf(cat)).toEqual([eve, FriendId.AccountId(dan)].map(id => [id, 'Invited']))
  const { baseline } = await Person.signIn(client, 'dan@example.org')
  const [waiting] = baseline.unreadNotifications!.get(dan)!.values
  expect(waiting!.kind!.value).toMatchObject({ accountId: dan, initiator: cat.accountId })
})

const told = (sentence: string) => expect.objectContaining({ value: expect.objectContaining({ value: sentence }) })

test('rejects repeated friend requests with a readable message', async () => {
  const [fay, gus] = await Promise.all([server.newPerson('Fay'), server.newPerson('Gus')])
  const invite = FriendChange.Invited(InviteRole.Sender())
  const address = FriendId.EmailAddress(new P.Common.EmailAddress('hal@example.org'))
  await fay.changeFriend(idOf(gus), invite)
  await fay.changeFriend(address, invite)
  await expect(fay.changeFriend(idOf(gus), invite)).rejects.toEqual(
    told('You have already sent this account a friend request.'),
  )
  await expect(gus.changeFriend(idOf(fay), invite)).rejects.toEqual(told(expect.stringContaining('You can accept it')))
  await expect(fay.changeFriend(address, invite)).rejects.toEqual(told('You have already invited this address.'))
  await gus.changeFriend(idOf(fay), FriendChange.Accepted(FriendAcceptance.Account()))
  await expect(fay.changeFriend(idOf(gus), invite)).rejects.toEqual(told('You are already friends.'))
})

test('doesn’t find or invite accounts that were deleted or never activated', async () => {
  const [ida, jon] = await Promise.all([server.newPerson('Ida'), server.newPerson('Jon')])
  const { emailId } = jon.requester.identity!
  const deletion = (token = '') =>
    new P.Account.ChangeEmailInput({
      emailId,
      change: P.Account.EmailChange.State(P.Account.EmailState.DeletionPending(new P.Auth.Token(token))),
    })
  await jon.call('AccountChangeEmail', deletion())
  await ida.call('AccountChangeEmail', deletion((await mailedLinkParams(server, jon.address)).get('token')!))
  await (await server.connect()).call('AccountSignUp', signUpInput('kim@example.org', 'Kim'))
  const kim = new P.Id.AccountId(server.data.accounts.lastKey() as number)

  const profileSearch = P.Account.ProfileSearch.Name(new P.Common.Name('Kim'))
  const boundary = P.Data.Boundary.All()
  const found = await ida.call('AccountSearchProfiles', new P.Account.SearchProfilesInput({ profileSearch, boundary }))
  expect(found.size).toBe(0)
  for (const id of [jon.accountId, kim])
    await expect(ida.changeFriend(FriendId.AccountId(id), FriendChange.Invited(InviteRole.Sender()))).rejects.toEqual(
      told('This account is not active.'),
    )
})
