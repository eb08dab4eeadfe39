import { afterAll, beforeAll, expect, test } from 'vitest'
import * as P from '#protocol'
import { type Person, startTestServer, type TestServer } from '../testing.ts'

const { AccountChange, GroupListChange, ProfileChange, ProfileSearch } = P.Account
const { Boundary } = P.Data

let server: TestServer
let ann: Person
beforeAll(async () => {
  server = await startTestServer()
  ann = await server.newPerson('Ann')
})
afterAll(() => server.close())

const change = (who: Person, accountChange: P.Account.AccountChange, accountId?: P.Id.AccountId) =>
  who.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId, change: accountChange }))
const name = (text: string) => new P.Common.Name(text)

test('adds an account to an e-mail address and sends its events to every device', async () => {
  const profile = new P.Account.Profile({ name: name('Annabel'), visibility: P.Common.Visibility.Private() })
  const { accountId, change: made } = await change(ann, AccountChange.Create(new P.Account.Account({ profile })))
  expect(made!.value).toMatchObject({ id: accountId, profile: { name: name('Annabel') } })
  const told = await ann.client.event(event => event.IsOfKind('Email') && event.value)
  expect(told.change!.value).toEqual(P.Common.EntryChange.Insert(new P.Data.ValueId(accountId!.value)))

  ann.client.events.length = 0
  const renamed = AccountChange.Profile(ProfileChange.Name(name('Bella')))
  await change(ann, renamed, accountId)
  expect(await ann.client.event(event => event.IsOfKind('Account') && event.value)).toMatchObject({
    accountId,
    change: renamed,
  })
  await ann.boot()
  expect([...ann.baseline.accountMap!.keys()]).toEqual([ann.accountId, accountId])

  const bob = await server.newPerson('Bob')
  const search = (part: string) =>
    bob.call(
      'AccountSearchProfiles',
      new P.Account.SearchProfilesInput({ profileSearch: ProfileSearch.Name(name(part)), boundary: Boundary.All() }),
    )
  expect([...(await search('NN ')).keys()]).toEqual([ann.accountId])
  expect((await search('bella')).size).toBe(0)
  const both = new P.Data.ValueIdSet([ann.accountId, bob.accountId])
  const own = await bob.call('AccountGetAccounts', new P.Auth.EntryRequest(both, bob.requester))
  expect(own.values.map(({ id }) => id)).toEqual([bob.accountId])
})

test('gives group lists an ID and stores their order', async () => {
  const list = new P.Account.GroupList({ name: name('Friends'), groupIdList: new P.Id.GroupIdList() })
  const event = new P.Account.GroupListEvent(new P.Id.GroupListId(0), GroupListChange.Create(list))
  const { change: made } = await change(ann, AccountChange.GroupList(event), ann.accountId)
  const { groupListId } = made!.value as P.Account.GroupListEvent
  expect(groupListId.value).toBeGreaterThan(0)
  await change(ann, AccountChange.GroupListIdList(new P.Id.GroupListIdList([groupListId])), ann.accountId)
  const renamed = new P.Account.GroupListEvent(groupListId, GroupListChange.Name(name('Family')))
  await change(ann, AccountChange.GroupList(renamed), ann.accountId)

  await ann.boot()
  const { groupLists, groupListIdList } = ann.baseline.accountMap!.get(ann.accountId)!
  expect(groupLists!.get(groupListId)!.name).toEqual(name('Family'))
  expect(groupListIdList!.values).toEqual([groupListId])
})
