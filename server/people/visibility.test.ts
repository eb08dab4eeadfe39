import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { Person, startTestServer, type TestServer } from '../testing.ts'

const { AccountChange, BlockedChange, FriendAcceptance, FriendChange, FriendId, InviteRole, ProfileChange } = P.Account
const { MemberChange } = P.Group
const { EntryChange, Name, StatusMessage, Visibility } = P.Common

let server: TestServer
beforeAll(async () => void (server = await startTestServer()))
afterAll(() => server.close())

const changeAccount = (who: Person, change: P.Account.AccountChange) =>
  who.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId: who.accountId, change }))
const changeProfile = (who: Person, change: P.Account.ProfileChange) =>
  changeAccount(who, AccountChange.Profile(change))
const block = (who: Person, entry: P.Common.EntryChange) =>
  changeAccount(who, AccountChange.Blocked(BlockedChange.AccountIds(entry)))
const status = (text: string) => ProfileChange.StatusMessage(new StatusMessage(text))
const idOf = ({ accountId }: Person) => FriendId.AccountId(accountId)

async function newGroup(owner: Person) {
  const role = new P.Group.Role({ permissions: P.Permission.GroupPermissions.All() })
  const group = new P.Group.Group({
    profile: new P.Group.Profile({ name: new Name('Garden') }),
    roles: new P.Group.Roles([[new P.Id.RoleId(0), role]]),
  })
  const create = P.Group.GroupChange.Create(group)
  return (await owner.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ change: create }))).groupId!
}
const invited = () => MemberChange.Invited(new P.Group.Member({ roleId: new P.Id.RoleId(0) }))

/** Returns the changes of a person's profile that were received since the last call. */
async function heard(who: Person, of: Person) {
  await who.call('AccountPing', who.requester)
  return who.client.events.splice(0).flatMap(event => {
    if (!event.IsOfKind('Profile') || event.value.accountId?.value !== of.accountId.value) return []
    const { is, value } = (event.value as P.Account.ProfileEvent).change!
    return `${is} ${value instanceof P.Account.Status ? value.is : (value as P.Common.StatusMessage).value}`
  })
}

/** Returns everything that a person can find out about another one, through all calls. */
async function known(who: Person, other: Person) {
  const { accountId } = other
  const search = new P.Account.SearchProfilesInput({
    profileSearch: P.Account.ProfileSearch.Name(new Name('')),
    boundary: P.Data.Boundary.All(),
  })
  const found = await who.call('AccountSearchProfiles', search)
  const asked = await who.client.call('AccountGetProfiles', P.Data.Boundary.At(accountId))
  await who.boot()
  const [profile, atStart] = [asked.get(accountId)!, who.baseline.profiles!.get(accountId)]
  expect(atStart).toEqual(profile)
  return {
    name: profile.name!.value,
    status: profile.statusMessage?.value,
    about: profile.description?.value,
    lastSeen: !!profile.lastSeen,
    found: found.has(accountId),
    online: who.baseline.online!.has(accountId),
  }
}
const ALL = { lastSeen: true, found: true, online: true }
const NOTHING = { status: undefined, lastSeen: false, found: false, online: false }

test('shows a blocked account only the name and picture, even if it is a friend in the same group', async () => {
  const [ann, bob] = [await server.newPerson('Ann'), await server.newPerson('Bob')]
  await ann.befriend(bob)
  const groupId = await newGroup(ann)
  await ann.changeMember(groupId, bob, invited())
  await bob.changeMember(groupId, bob, MemberChange.Accepted())
  await changeProfile(ann, status('Gardening'))
  expect(await heard(bob, ann)).toEqual(['Online true', 'StatusMessage Gardening'])
  expect(await known(bob, ann)).toEqual({ name: 'Ann', status: 'Gardening', ...ALL })

  await block(ann, EntryChange.Insert(bob.accountId))
  expect(await heard(bob, ann)).toEqual(['StatusMessage ', 'Online false'])
  await changeProfile(ann, status('Resting'))
  await changeProfile(ann, ProfileChange.Name(new Name('Anna')))
  await changeProfile(ann, ProfileChange.Description(new P.Common.Description('New in town')))
  await ann.boot()
  expect(await heard(bob, ann)).toEqual(['Name Anna'])
  expect(await known(bob, ann)).toEqual({ name: 'Anna', ...NOTHING })
  expect(await known(ann, bob)).toMatchObject(ALL)
  // An anonymous visitor might be the blocked user.
  const visitor = await server.connect()
  const asked = await visitor.call('AccountGetProfiles', P.Data.Boundary.At(ann.accountId))
  expect(asked.get(ann.accountId)!.statusMessage).toBeUndefined()

  await block(ann, EntryChange.Remove(bob.accountId))
  expect(await heard(bob, ann)).toEqual(['Status Online', 'StatusMessage Resting', 'Online true'])
  expect(await known(bob, ann)).toEqual({ name: 'Anna', status: 'Resting', about: 'New in town', ...ALL })
})

test('treats a signed-out user like a visitor, even on a connection that is still open', async () => {
  const [kim, lou] = [await server.newPerson('Kim'), await server.newPerson('Lou')]
  await kim.befriend(lou)
  await changeProfile(lou, status('At home'))
  const readStatus = async () => {
    const profiles = await kim.client.call('AccountGetProfiles', P.Data.Boundary.At(lou.accountId))
    return profiles.get(lou.accountId)!.statusMessage?.value
  }
  expect(await readStatus()).toBe('At home')
  await kim.call('AccountSignOut', kim.requester)
  expect(await readStatus()).toBeUndefined()
})

test('hides the status from the other profiles of a blocked user', async () => {
  const [gus, hal] = [await server.newPerson('Gus'), await server.newPerson('Hal')]
  const henry = await hal.addProfile('Henry')
  await gus.befriend(henry)
  expect(await heard(hal, gus)).toEqual(['Online true'])
  await block(gus, EntryChange.Insert(hal.accountId))
  await changeProfile(gus, status('Away'))
  expect(await heard(hal, gus)).toEqual(['Online false'])
  expect(await known(henry, gus)).toEqual({ name: 'Gus', ...NOTHING })
})

test.each<[string, ask: (eve: Person, fay: Person) => Promise<() => Promise<unknown>>]>([
  [
    'a friend request',
    async (eve, fay) => {
      await eve.changeFriend(idOf(fay), FriendChange.Invited(InviteRole.Sender()))
      return () => fay.changeFriend(idOf(eve), FriendChange.Accepted(FriendAcceptance.Account()))
    },
  ],
  [
    'an invitation to a group',
    async (eve, fay) => {
      const groupId = await newGroup(eve)
      await eve.changeMember(groupId, fay, invited())
      return () => fay.changeMember(groupId, fay, MemberChange.Accepted())
    },
  ],
])('%s reveals nothing to either side until it is accepted', async (_, ask) => {
  const [eve, fay] = [await server.newPerson('Eve'), await server.newPerson('Fay')]
  for (const who of [eve, fay]) {
    await changeProfile(who, ProfileChange.Visibility(Visibility.Private()))
    await changeProfile(who, status('Here'))
  }
  const accept = await ask(eve, fay)
  expect(await heard(eve, fay)).toEqual([])
  expect(await known(eve, fay)).toEqual({ name: 'Fay', ...NOTHING })
  expect(await known(fay, eve)).toEqual({ name: 'Eve', ...NOTHING })
  await accept()
  expect(await heard(eve, fay)).toEqual(['Status Online', 'StatusMessage Here', 'Online true'])
  expect(await known(eve, fay)).toEqual({ name: 'Fay', status: 'Here', ...ALL })
  expect(await known(fay, eve)).toEqual({ name: 'Eve', status: 'Here', ...ALL })
})

const { AccountState, Status } = P.Account
test.each([
  ['is deactivated', ProfileChange.State(AccountState.Deactivated()), ProfileChange.State(AccountState.Active())],
  ['appears offline', ProfileChange.Status(Status.Offline()), ProfileChange.Status(Status.Online())],
])('always shows a profile that %s as offline to its friends', async (_, hide, show) => {
  const [ida, jan] = [await server.newPerson('Ida'), await server.newPerson('Jan')]
  await ida.befriend(jan)
  await heard(jan, ida)
  const presence = async () => (await heard(jan, ida)).filter(line => line.startsWith('Online'))
  await changeProfile(ida, hide)
  expect(await presence()).toEqual(['Online false'])
  expect(await known(jan, ida)).toMatchObject({ online: false })

  ida.client.close()
  const back = await Person.signIn(await server.connect(), ida.address)
  expect(await presence()).toEqual([])
  expect(back.baseline.online!.has(ida.accountId)).toBe(true)
  await changeProfile(back, show)
  expect(await presence()).toEqual(['Online true'])
  expect(await known(jan, ida)).toMatchObject({ online: true })
})

test('doesn’t update the last visit of a profile that appears offline or is deactivated', async () => {
  const [mia, ned] = [await server.newPerson('Mia'), await server.newPerson('Ned')]
  let time = Date.now()
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => time)
  const isSeenLater = async () => {
    time += 2000
    await mia.call('AccountPing', mia.requester)
    const asked = await ned.client.call('AccountGetProfiles', P.Data.Boundary.At(mia.accountId))
    return asked.get(mia.accountId)!.lastSeen!.value === BigInt(Math.floor(time / 1000))
  }
  expect(await isSeenLater()).toBe(true)
  await changeProfile(mia, ProfileChange.Status(Status.Offline()))
  expect(await isSeenLater()).toBe(false)
  await changeProfile(mia, ProfileChange.Status(Status.Busy()))
  expect(await isSeenLater()).toBe(true)
  await changeProfile(mia, ProfileChange.State(AccountState.Deactivated()))
  expect(await isSeenLater()).toBe(false)
  clock.mockRestore()
})

test.each<[string, leave: (ola: Person) => unknown]>([
  ['disconnects', ola => ola.client.close()],
  ['starts to appear offline', ola => changeProfile(ola, ProfileChange.Status(Status.Offline()))],
])('sends friends the time of the last visit when a user %s', async (_, leave) => {
  const [ola, pia] = [await server.newPerson('Ola'), await server.newPerson('Pia')]
  await ola.befriend(pia)
  await ola.call('AccountPing', ola.requester)
  await heard(pia, ola)
  const asked = await pia.client.call('AccountGetProfiles', P.Data.Boundary.At(ola.accountId))
  await leave(ola)
  const lastSeen = `LastSeen ${asked.get(ola.accountId)!.lastSeen!.value}`
  await vi.waitFor(async () => expect((await heard(pia, ola)).slice(0, 2)).toEqual([lastSeen, 'Online false']))
})

test('doesn’t reveal to a new friend that a profile that appears offline is online', async () => {
  const [quin, ray] = [await server.newPerson('Quin'), await server.newPerson('Ray')]
  const hidden = [ProfileChange.Visibility(Visibility.Private()), ProfileChange.Status(Status.Offline())]
  for (const change of [...hidden, status('Reading')]) await changeProfile(quin, change)
  await quin.befriend(ray)
  expect(await heard(ray, quin)).toEqual([])
})
