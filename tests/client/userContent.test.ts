import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { PROFILE_PICTURE_SIZE } from '#client/images.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { useAssetStore } from '#client/stores/asset.ts'
import { useCommerceStore } from '#client/stores/commerce.ts'
import { useExperienceStore } from '#client/stores/experience.ts'
import { useGalleryStore } from '#client/stores/gallery.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { useReactablesStore } from '#client/stores/reactables.ts'
import { refuse } from '#server/refusal.ts'
import { type Person, startTestServer, type TestServer } from '#server/testing.ts'
import { closeClient, openClientOf } from './client.ts'

const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)
const visibility = P.Common.Visibility.Public()

let server: TestServer
let otherDevice: Person
const me = () => useAccountStore().activeAccount!
const profile = () => useAccountStore().activeProfile!

beforeAll(async () => {
  server = await startTestServer()
  otherDevice = (await openClientOf(server, 'Ann')).otherDevice
})
afterAll(async () => {
  closeClient()
  await server.close()
})

test('a new profile picture shows immediately, is uploaded, and reaches other devices', async () => {
  const update = useAccountStore().updateProfilePicture(me().id, new File([PNG], 'me.png', { type: 'image/png' }))
  await vi.waitFor(() => expect(profile().profilePicture.getSource()).toMatch(/^data:image\/png;base64,iVBOR/))
  await update
  await vi.waitFor(() => expect(profile().profilePicture.isPending).toBe(false), 2000)

  const [asset] = useAssetStore().assets.values()
  expect(asset!.kind).toMatchObject({
    extension: 'png',
    sizes: [
      [96, 96],
      [200, 200],
      [400, 400],
      [150, 150],
    ],
  })
  expect(profile().profilePicture.getId()).toMatchObject({ value: asset!.uuid.value })
  const response = await fetch(profile().profilePicture.getSource(PROFILE_PICTURE_SIZE))
  expect(Buffer.from(await response.arrayBuffer())).toEqual(PNG)
  const event = await otherDevice.client.event(
    ({ value }) => value instanceof P.Account.AccountEvent && value.change?.IsOfKind('Profile') && value.change.value,
  )
  expect(event).toMatchObject({ is: 'Picture', value: { value: asset!.uuid.value } })
})

test('a cover that fails to upload is not set, and an alert says so', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const cover = new File(['no picture at all'], 'cover.png', { type: 'image/png' })
  const before = useAssetStore().assets.size
  await useAccountStore().updateCover(me().id, cover)
  expect(profile().cover).toMatchObject({ picture: null, pending: null })
  expect(useAssetStore().assets.size).toBe(before + 1)
  expect(useAlertStore().alerts).toMatchObject([
    { type: 'danger', body: 'An unexpected error occurred while trying to upload this file.' },
  ])
  expect(log.mock.calls.flat()).toContain('The file must be a PNG, JPEG, GIF, HEIC or SVG picture.')
  log.mockRestore()
})

test('the cover chosen last stays, even if an earlier one finishes uploading after it', async () => {
  const { fetch } = globalThis
  let arrive = () => {}
  const slow = vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    await new Promise<void>(resolve => (arrive = resolve))
    return fetch(...request)
  })
  const choose = () => useAccountStore().updateCover(me().id, new File([PNG], 'cover.png', { type: 'image/png' }))
  const first = choose()
  await vi.waitFor(() => expect(slow).toHaveBeenCalled())
  await choose()
  const last = profile().cover.getId()
  arrive()
  await first
  expect(profile().cover.getId()).toEqual(last)
  slow.mockRestore()
})

test('a group cover that the server refuses is not set, and an alert shows the reason', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const [groups, { alerts }] = [useGroupStore(), useAlertStore()]
  const groupId = await groups.createGroup('Pixels', visibility, '')
  server.faults.response = call =>
    call === 'GroupChangeGroup' ? { refuse: refuse.withUserMessage('Covers rest today.') } : undefined
  await groups.updateCover(groupId, new File([PNG], 'cover.png', { type: 'image/png' }))
  server.faults.response = undefined
  expect(groups.getGroupProfile(groupId)!.cover).toMatchObject({ picture: null, pending: null })
  expect(alerts[0]).toMatchObject({ title: 'Your picture was not saved', body: 'Covers rest today.' })
  log.mockRestore()
})

test('buying a product creates the missing library and wallet', async () => {
  const [commerce, experiences] = [useCommerceStore(), useExperienceStore()]
  const experienceId = await experiences.createExperience(me(), {
    name: 'Maze',
    description: ' ',
    minAge: 12,
    visibility,
  })
  const experience = experiences.getExperience(experienceId)!
  expect([experience.description, `${experience.ageRange}`]).toEqual(['', '12+'])
  await commerce.createProduct(me(), { name: 'The maze', price: 300, experience, visibility })
  const catalogId = await commerce.createCatalog(me(), { name: 'Games', visibility })
  expect(commerce.getCatalog(catalogId)).toBeNull()

  commerce.$reset()
  experiences.$reset()
  await commerce.initialize()
  expect(experiences.getExperience(experienceId)?.name).toBe('Maze')
  expect(commerce.getCatalog(catalogId)?.name).toBe('Games')
  const productId = commerce.getProductForExperience(experienceId)!.id
  const order = await commerce.placeOrder({ creatingEntity: me(), libraryId: null, productId, walletId: null })
  expect(commerce.getOrder(order.id)).toMatchObject({ price: 300n, productId })
  await vi.waitFor(() => expect(commerce.getEntityLibrary(me())?.hasExperience(experienceId)).toBe(true))

  await commerce.requestMyWallets()
  const [wallet] = commerce.getEntityWallets(me())
  expect(wallet).toMatchObject({ id: order.walletId, name: 'Wallet', coins: 700n })
  await commerce.changeWallet(order.walletId, P.Commerce.WalletChange.State(P.Common.State.Inactive()))
  expect([commerce.getEntityWallets(me()), commerce.getEntityWallets(me(), true)]).toMatchObject([[], [wallet]])
  const missing = commerce.placeOrder({ creatingEntity: me(), libraryId: 1, productId: 999, walletId: 1 })
  await expect(missing).rejects.toThrow('The product you tried to order could not be found.')
})

test('emojis and emoji sets can be created and loaded, and recently used emojis are listed', async () => {
  const store = useReactablesStore()
  for (const kind of ['a', '🇩🇪', '😀😀'])
    await expect(store.createEmoji(me(), { kind, codeName: '', name: '' })).rejects.toThrow('is not an emoji')
  const emojiId = await store.createEmoji(me(), { kind: '🦊', codeName: 'fox', name: 'Fox' })
  const onCreate = vi.fn()
  const setId = await store.createReactables(me(), 'Beasts', '', visibility, { onCreate })
  expect(onCreate).toHaveBeenCalledWith(setId)
  expect(store.getReactables(setId)).toBeNull()
  await store.changeReactables(setId, P.Reaction.ReactablesChange.EmojiIds(P.Common.EntryChange.Insert(emojiId)))

  store.$reset()
  await store.ensureReactablesAndEmojis(setId)
  expect([...store.getEmojisForReactables(setId).values()]).toMatchObject([{ name: 'Fox', kind: '🦊' }])
  await expect(store.requestReactables(999)).rejects.toThrow('No reactables returned.')
  expect(await store.ensureReactables([999, setId])).toMatchObject([{ id: setId }])

  for (const id of [4, 5, 4]) await store.addRecentEmoji(id)
  expect(me().recentEmojiIds).toEqual([4, 5, 4])
  for (const id of [...Array.from({ length: 33 }, (_, i) => 500 + i), 520, 520]) await store.addRecentEmoji(id)
  expect(me().recentEmojiIds).toHaveLength(32)
  expect(me().recentEmojiIds.slice(0, 3)).toEqual([520, 532, 531])
  expect(await store.requestEmoji(999)).toBeNull()
})

test('ensureGalleries returns galleries from the store before newly loaded ones', async () => {
  const galleries = useGalleryStore()
  const first = await galleries.createGallery(me(), { name: 'First', visibility })
  const second = await galleries.createGallery(me(), { name: 'Second', visibility })
  galleries.galleries.delete(first)
  const found = await galleries.ensureGalleries(me(), [first, second])
  expect(found.map(({ name }) => name)).toEqual(['Second', 'First'])
})

test('a cover is set on the profile it was chosen for, even if another one is active after the upload', async () => {
  const [accounts, groups] = [useAccountStore(), useGroupStore()]
  const [ann, other] = [profile(), await accounts.createAccount('Work', visibility)]
  const groupId = await groups.createGroup('Canvas', visibility, '')
  const file = new File([PNG], 'cover.png', { type: 'image/png' })
  const send = fetch
  vi.stubGlobal('fetch', (...request: Parameters<typeof fetch>) => {
    accounts.selectProfile({ accountId: other })
    return send(...request)
  })
  await accounts.updateCover(ann.id, file)
  accounts.selectProfile(ann)
  await groups.updateCover(groupId, file)
  vi.unstubAllGlobals()

  const covers = [ann, groups.getGroupProfile(groupId)!, profile()].map(({ cover }) => cover.getId())
  expect(covers).toEqual([expect.any(P.Common.Uuid), expect.any(P.Common.Uuid), null])
  accounts.selectProfile(ann)
})
