import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import * as P from '#protocol'
import type { Creatable, Kind } from '../creatables/kinds.ts'
import { type Person, startTestServer, type TestServer } from '../testing.ts'
import type { CallName } from './handler.ts'
import { fieldOf } from './setField.ts'

const { Boundary, ValueId, ValueIdList } = P.Data
const { Coins, Name, Seats, State, Visibility } = P.Common

let server: TestServer
let ada: Person
let ben: Person

beforeAll(async () => {
  server = await startTestServer()
  ada = await server.newPerson('Ada')
  ben = await server.newPerson('Ben')
})
afterAll(() => server.close())

const text = (value: string) => new P.TorvelRuntime.TorvelString(value)
const by = (person: Person) => P.Auth.Creator.AccountId(person.accountId)

/** Namespace, calls and required fields of each kind. */
const kinds = {
  Asset: { space: P.Asset, calls: ['AssetGetAssets', 'AssetChangeAsset'] },
  Gallery: { space: P.Asset, calls: ['AssetGetGalleries', 'AssetChangeGallery'] },
  Catalog: { space: P.Commerce, calls: ['CommerceGetCatalogs', 'CommerceChangeCatalog'] },
  Library: { space: P.Commerce, calls: ['CommerceGetLibraries', 'CommerceChangeLibrary'] },
  Wallet: { space: P.Commerce, calls: ['CommerceGetWallets', 'CommerceChangeWallet'] },
  Creation: { space: P.Creation, calls: ['CreationGetCreations', 'CreationChangeCreation'] },
  Emoji: { space: P.Emoji, calls: ['EmojiGetEmojis', 'EmojiChangeEmoji'], kind: P.Emoji.EmojiKind.Code(text('🦊')) },
  Product: { space: P.Product, calls: ['ProductGetProducts', 'ProductChangeProduct'] },
  Reactables: { space: P.Reaction, calls: ['ReactionGetReactables', 'ReactionChangeReactables'] },
} satisfies Partial<Record<Kind, { space: object; calls: [CallName, CallName]; kind?: unknown }>>
type Tested = keyof typeof kinds

/** Sends a change for any kind, such as `{ emojiId: 5, change: EmojiChange.Name(…) }`. */
function change(who: Person, kind: Tested, id: number, name: string, value: unknown) {
  const space = kinds[kind].space as any
  const input = new space[`Change${kind}Input`]({
    [`${fieldOf(kind)}Id`]: new ValueId(id),
    change: space[`${kind}Change`][name](value),
  })
  return who.call(kinds[kind].calls[1] as CallName, input) as Promise<any>
}
async function create(who: Person, kind: Tested, fields: object = {}) {
  const { space, calls: _, ...needed } = kinds[kind]
  const record = new (space as any)[kind]({ creator: by(who), name: new Name('New'), ...needed, ...fields })
  return (await change(who, kind, 0, 'Create', record)).change.value as Creatable & Record<string, any>
}
async function get(who: Person, kind: Tested, boundary: P.Data.Boundary, creator?: P.Auth.Creator) {
  const input = new P.Auth.CreatableRequest({ boundary, creator })
  const { values } = (await who.call(kinds[kind].calls[0] as 'EmojiGetEmojis', input)) as { values: Creatable[] }
  return values.map(({ id }) => id!.value)
}
const these = (...ids: number[]) => Boundary.Random(new ValueIdList(ids.map(id => new ValueId(id))))
/** Returns the change in an account event or a group event. */
const changeIn = ({ value }: P.Aggregate.BootEvent) =>
  value instanceof P.Account.AccountEvent || value instanceof P.Group.GroupEvent ? value.change : undefined
const refusal = (status: string) => ({ value: { status: { is: status } } })

describe.each(Object.keys(kinds) as Tested[])('%s', kind => {
  test('can be created, changed and read only by its owner', async () => {
    const { id, creator, created } = await create(ada, kind, {
      id: new ValueId(999),
      created: new P.Torvel.SecondClock(1n),
    })
    expect(creator).toEqual(by(ada))
    expect(id!.value).toBeLessThan(999)
    expect(Number(created!.value)).toBeGreaterThan(Date.now() / 1000 - 60)

    const ids = await ada.client.event(event => changeIn(event)?.is === 'Creatables' && changeIn(event)!.value)
    expect(ids).toMatchObject({ is: `${kind}Ids`, value: { is: 'Insert', value: { value: id!.value } } })

    const response = await change(ada, kind, id!.value, 'Name', new Name('Renamed'))
    expect(response).toMatchObject({ [`${fieldOf(kind)}Id`]: { value: id!.value }, change: { is: 'Name' } })
    const told = await ada.client.event(event => {
      const made = changeIn(event)?.value
      return made instanceof P.Creatable.CreatableEvent && made.value.change?.is === 'Name' && made
    })
    expect(told.is).toBe(kind)
    expect(told.value.changeId).toEqual(response.changeId)

    expect(await get(ada, kind, Boundary.At(id!))).toEqual([id!.value])
    expect(await get(ada, kind, Boundary.All(), by(ada))).toContain(id!.value)
    expect(await get(ben, kind, these(id!.value))).toEqual([])
    await expect(change(ben, kind, id!.value, 'Name', new Name('Mine'))).rejects.toMatchObject(refusal('NotFound'))
    await expect(create(ben, kind, { creator: by(ada) })).rejects.toMatchObject(refusal('Unauthorized'))
  })
})

test('lets others see a public creation, but not change it, until it is deactivated', async () => {
  const offer = { visibility: Visibility.Public(), state: State.Active() }
  const id = (await create(ada, 'Creation', offer)).id!.value
  expect(await get(ben, 'Creation', these(id))).toEqual([id])
  expect(await get(ben, 'Creation', these()), 'no ids ask for all public ones').toEqual([id])
  await expect(change(ben, 'Creation', id, 'Name', new Name('Mine'))).rejects.toMatchObject(refusal('Unauthorized'))

  await change(ada, 'Creation', id, 'State', State.Inactive())
  expect(await get(ben, 'Creation', these(id))).toEqual([])
  expect(await get(ben, 'Creation', these())).toEqual([])
})

test('doesn’t let owners give themselves coins or licenses', async () => {
  const licenses = new P.Commerce.Licenses({
    creationIds: new P.Commerce.EntryLicenses([[new ValueId(1), new P.Commerce.License({ seats: Seats.Unlimited() })]]),
  })
  const wallet = await create(ben, 'Wallet', { coins: new Coins(10n ** 9n) })
  const library = await create(ben, 'Library', { licenses })
  expect(wallet.coins.value).toBe(1000n)
  expect(library.licenses).toBeUndefined()

  const { CoinsChange, Debit, DebitKind, Deposit, LicenseEntryId, LicensesChange } = P.Commerce
  const deposit = CoinsChange.Debit(new Debit(new Coins(5n), DebitKind.Deposit(new Deposit())))
  const removal = LicensesChange.Remove(LicenseEntryId.CreationId(new P.Id.CreationId(1)))
  await expect(change(ben, 'Wallet', wallet.id!.value, 'Coins', deposit)).rejects.toMatchObject(refusal('Usage'))
  await expect(change(ben, 'Library', library.id!.value, 'Licenses', removal)).rejects.toMatchObject(refusal('Usage'))
  expect((await create(ben, 'Library')).id, 'an owner has one library').toEqual(library.id)
})

test.each([undefined, P.Emoji.EmojiKind.Code(text('')), P.Emoji.EmojiKind.Code(text('🦊'.repeat(99)))])(
  'rejects an invalid emoji (%#)',
  kind => expect(create(ada, 'Emoji', { kind })).rejects.toMatchObject(refusal('Usage')),
)

test('stores each ID in a set only once, and removes it again', async () => {
  const id = (await create(ada, 'Reactables')).id!.value
  const held = () => [...(server.data.reactables.get(id)?.emojiIds ?? [])].map(({ value }) => value)
  const { Insert, Remove } = P.Common.EntryChange
  for (const emoji of [4, 5, 4]) await change(ada, 'Reactables', id, 'EmojiIds', Insert(new ValueId(emoji)))
  expect(held().sort()).toEqual([4, 5])
  await change(ada, 'Reactables', id, 'EmojiIds', Remove(new ValueId(4)))
  expect(held()).toEqual([5])
})

test('lets only the owner sell a creation', async () => {
  const creation = await create(ada, 'Creation', { visibility: Visibility.Public() })
  const kind = P.Product.ProductKind.CreationId(new P.Id.CreationId(creation.id!.value))
  await expect(create(ben, 'Product', { kind })).rejects.toMatchObject(refusal('Unauthorized'))
})

test('checks the permissions of group members who create things or get events about them', async () => {
  const { All, Random } = P.Permission.GroupPermissions
  const { CatalogView } = P.Permission.GroupPermission
  const roles = [All(), ...[[CatalogView()], []].map(held => Random(new P.Permission.GroupPermissionSet(held)))].map(
    (permissions, id) => [new P.Id.RoleId(id), new P.Group.Role({ name: new Name('Role'), permissions })] as const,
  )
  const profile = new P.Group.Profile({ name: new Name('Makers') })
  const group = new P.Group.Group({ profile, roles: new P.Group.Roles(roles) })
  const input = new P.Group.ChangeGroupInput({ change: P.Group.GroupChange.Create(group) })
  const groupId = (await ada.call('GroupChangeGroup', input)).groupId!
  const creator = P.Auth.Creator.GroupId(groupId)
  const cyd = await server.newPerson('Cyd')
  for (const [person, role] of [
    [ben, 1],
    [cyd, 2],
  ] as const) {
    const invited = P.Group.MemberChange.Invited(new P.Group.Member({ roleId: new P.Id.RoleId(role) }))
    for (const [who, change] of [
      [ada, invited],
      [person, P.Group.MemberChange.Accepted()],
    ] as const)
      await who.changeMember(groupId, person, change)
  }

  await expect(create(ben, 'Catalog', { creator })).rejects.toMatchObject({
    value: { value: expect.stringContaining('allow') },
  })
  const { id } = await create(ada, 'Catalog', { creator })
  await ben.client.event(event => changeIn(event)?.is === 'Creatable')
  expect(await get(ben, 'Catalog', these(id!.value))).toEqual([id!.value])
  expect(await get(cyd, 'Catalog', these(id!.value))).toEqual([])
  expect(cyd.client.events.map(event => changeIn(event)?.is)).not.toContain('Creatable')
})
