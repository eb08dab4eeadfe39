import { beforeEach, expect, it } from 'vitest'
import * as P from '#protocol'
import type { CreatableChange, CreatableKind } from '../model/creatableKinds.ts'
import { attachment } from '../model/entity.ts'
import type { Owner } from '../model/owner.ts'
import { useAssetStore } from '../stores/asset.ts'
import { useCommerceStore } from '../stores/commerce.ts'
import { useExperienceStore } from '../stores/experience.ts'
import { useGalleryStore } from '../stores/gallery.ts'
import { useReactablesStore } from '../stores/reactables.ts'
import { uncapitalize } from '../util/text.ts'
import { describeAttachmentsChange } from './attachments.ts'
import { describeCreatableChange, describeCreatablesChange } from './creatables.ts'
import type { DescribedRoute } from './description.ts'
import { resolveEmojiName, resolveProductName, resolveWalletName } from './names.ts'
import { describeAddedOrRemoved } from './sentences.ts'
import {
  Active,
  type Case,
  expectDescriptions,
  fillTestStores,
  Inactive,
  Insert,
  name,
  Private,
  Public,
  Remove,
  valueId,
} from './testing.ts'

const { AttachmentsChange, AttachmentTarget } = P.Attachment
const { CreatableEvent, CreatablesChange } = P.Creatable
const creator = P.Auth.Creator.AccountId(new P.Id.AccountId(2))
const stranger = P.Auth.Creator.GroupId(new P.Id.GroupId(9))
const LACKING = ['Error', 'This event is lacking expected data.'] as const
const description = new P.Common.Description('x')
const uuid = new P.Common.Uuid('a')

let ada: Owner
let makers: Owner
/** Stores one entity of each kind, all with the ID 1. */
beforeEach(() => {
  ;({ account: ada, group: makers } = fillTestStores())
  useAssetStore().setAsset(
    new P.Asset.Asset({
      id: new P.Id.AssetId(1),
      creator,
      name: name('Fox'),
      uuid: new P.Asset.AssetUuid('a'),
      kind: P.Asset.AssetKind.Audio(P.Asset.Audio.Mp3()),
    }),
  )
  useGalleryStore().setGallery(new P.Asset.Gallery({ id: new P.Id.GalleryId(1), creator, name: name('Zoo') }))
  const commerce = useCommerceStore()
  commerce.setCatalog(new P.Commerce.Catalog({ id: new P.Id.CatalogId(1), creator, name: name('Pixel') }))
  commerce.setWallet(new P.Commerce.Wallet({ id: new P.Id.WalletId(1), creator, name: name('Purse') }))
  const kind = P.Product.ProductKind.CreationId(new P.Id.CreationId(1))
  commerce.setProduct(new P.Product.Product({ id: new P.Id.ProductId(1), creator, name: name('Offer'), kind }))
  const experiences = useExperienceStore()
  experiences.setExperience(new P.Creation.Creation({ id: new P.Id.CreationId(1), creator, name: name('Nova') }))
  experiences.setExperienceList(
    new P.Creation.CreationList({ id: new P.Id.CreationListId(1), creator, name: name('Best') }),
  )
  const reactables = useReactablesStore()
  reactables.setReactables(new P.Reaction.Reactables({ id: new P.Id.ReactablesId(1), creator, name: name('Moods') }))
  reactables.setEmoji(
    new P.Emoji.Emoji({
      id: new P.Id.EmojiId(1),
      creator,
      name: name('Grin'),
      codename: new P.Common.Codename('grin'),
      kind: P.Emoji.EmojiKind.Code(new P.TorvelRuntime.TorvelString('😀')),
    }),
  )
})

type Words = [heading: string, body: string, route?: DescribedRoute]
const expectEvents = (cases: Case<P.Creatable.CreatableEvent>[], owner?: Owner) =>
  expectDescriptions(event => describeCreatableChange(event, owner ?? ada), cases)

const EVENTS = {
  Asset: P.Asset.AssetEvent,
  Catalog: P.Commerce.CatalogEvent,
  Creation: P.Creation.CreationEvent,
  CreationList: P.Creation.CreationListEvent,
  Emoji: P.Emoji.EmojiEvent,
  Gallery: P.Asset.GalleryEvent,
  Library: P.Commerce.LibraryEvent,
  Order: P.Commerce.OrderEvent,
  Product: P.Product.ProductEvent,
  Reactables: P.Reaction.ReactablesEvent,
  Wallet: P.Commerce.WalletEvent,
}
/** Returns a function that creates test cases for changes of the entity with the ID 1. */
const changeOf =
  <K extends CreatableKind>(kind: K) =>
  (change: CreatableChange<K>, ...words: Words): Case<P.Creatable.CreatableEvent> => {
    const event = new EVENTS[kind]({ [`${uncapitalize(kind)}Id`]: valueId(1), change } as never)
    return [new CreatableEvent(CreatableEvent.TorvelKind[kind], event as never), ...words]
  }
const attached = AttachmentsChange.Insert(attachment(AttachmentTarget.AssetId(new P.Id.AssetId(1))))

it('describes the changes that all named entities share', () => {
  const kinds = [
    ['Asset', P.Asset.AssetChange, 'Asset', 'The "Fox" asset'],
    ['Catalog', P.Commerce.CatalogChange, 'Catalog', 'The "Pixel" catalog'],
    ['Creation', P.Creation.CreationChange, 'Experience', 'The "Nova" experience'],
    ['CreationList', P.Creation.CreationListChange, 'Experience List', 'The "Best" creation list'],
    ['Emoji', P.Emoji.EmojiChange, 'Emoji', 'The "Grin" emoji'],
    ['Gallery', P.Asset.GalleryChange, 'Gallery', 'The "Zoo" gallery'],
    ['Product', P.Product.ProductChange, 'Product', 'The "Offer" product'],
    ['Reactables', P.Reaction.ReactablesChange, 'Reactables', 'The "Moods" reactables'],
    ['Wallet', P.Commerce.WalletChange, 'Wallet', 'The "Purse" wallet'],
  ] as const
  return expectEvents(
    kinds.flatMap(([kind, change, heading, entity]) => {
      const testCase = changeOf(kind)
      const state = kind === 'Gallery' ? 'Gallery Deleted' : `${heading} State Changed`
      const cases = [
        testCase(change.Creator(creator), `${heading} Creator Changed`, `Ben is now the creator of ${entity}.`),
        testCase(
          change.Creator(stranger),
          `${heading} Creator Changed`,
          `An unknown profile is now the creator of ${entity}.`,
        ),
        testCase(change.State(Active()), state, `${entity} was restored.`),
        testCase(change.State(Inactive()), state, `${entity} was deleted.`),
      ]
      if ('Description' in change)
        cases.push(
          testCase(
            change.Description(description),
            `${heading} Description Changed`,
            `${entity} had its description changed.`,
          ),
        )
      if ('Visibility' in change)
        for (const [visibility, word] of [
          [Public(), 'public'],
          [Private(), 'private'],
        ] as const)
          cases.push(
            testCase(
              change.Visibility(visibility),
              `${heading} Visibility Changed`,
              `${entity} had its visibility changed to ${word}.`,
            ),
          )
      return cases
    }),
  )
})

it('describes changes of assets and galleries', () => {
  const { AssetChange, GalleryChange } = P.Asset
  const asset = changeOf('Asset')
  const gallery = changeOf('Gallery')
  return expectEvents([
    asset(AssetChange.Attachments(attached), 'Attachment Added', 'An asset was added as an attachment to an asset.'),
    asset(
      AssetChange.Create(new P.Asset.Asset({ name: name('Owl') })),
      'Asset Created',
      'The "Owl" asset was created.',
    ),
    asset(AssetChange.Create(new P.Asset.Asset()), 'Asset Created', 'An unknown asset was created.'),
    asset(
      AssetChange.Kind(P.Asset.AssetKind.Audio(P.Asset.Audio.Mp4())),
      'Asset Kind Changed',
      'The "Fox" asset had its kind changed.',
    ),
    asset(AssetChange.Name(name('Owl')), 'Asset Name Changed', 'An asset was renamed to "Owl".'),
    gallery(
      GalleryChange.AssetIds(Insert(valueId(1))),
      'Asset Added To Gallery',
      'The "Fox" asset was added to the "Zoo" gallery.',
    ),
    gallery(
      GalleryChange.AssetIds(Remove(valueId(9))),
      'Asset Removed From Gallery',
      'An unknown asset was removed from the "Zoo" gallery.',
    ),
    gallery(
      GalleryChange.Attachments(attached),
      'Attachment Added',
      'An asset was added as an attachment to the "Zoo" gallery.',
    ),
    gallery(GalleryChange.Create(new P.Asset.Gallery()), 'Gallery Created', 'An unknown gallery was created.'),
    gallery(GalleryChange.Name(name('Park')), 'Gallery Name Changed', 'A gallery was renamed to "Park".'),
  ])
})

it('describes changes of experiences and experience lists', () => {
  const { CreationChange, CreationListChange } = P.Creation
  const { Alpha, Beta, Development, Discontinued, Released } = P.Product.ReleaseStatus
  const { PlayerCount, PlayerCountRange } = P.Variant
  const experience = changeOf('Creation')
  const list = changeOf('CreationList')
  const age = (min: number | null, max: number | null, range: string) =>
    experience(
      CreationChange.AgeRange(
        new P.Product.AgeRange({
          ...(min !== null && { min: new P.Product.MinAge(min) }),
          ...(max !== null && { max: new P.Product.MaxAge(max) }),
        }),
      ),
      'Experience Age Range Changed',
      `The "Nova" experience had its age range changed${range}.`,
    )
  const players = (count: P.Variant.PlayerCount, words: string) =>
    experience(
      CreationChange.PlayerCount(count),
      'Experience Player Count Changed',
      `The "Nova" experience had its player count changed${words}.`,
    )
  const release = (status: P.Product.ReleaseStatus, word: string) =>
    experience(
      CreationChange.ReleaseStatus(status),
      'Experience Release Status Changed',
      `The "Nova" experience had its release status changed to ${word}.`,
    )
  const uint16 = (value: number) => new P.TorvelRuntime.TorvelUint16(value)
  const had = (change: P.Creation.CreationChange, heading: string, what: string) =>
    experience(change, heading, `The "Nova" experience had its ${what} changed.`)
  return expectEvents([
    age(8, 12, ' to 8-12'),
    age(0, null, ' to 0 and up'),
    age(null, 12, ' to 12 and under'),
    age(null, null, ''),
    players(PlayerCount.Any(), ' to any'),
    players(PlayerCount.Exact(uint16(4)), ' to 4'),
    players(PlayerCount.Range(new PlayerCountRange({ min: uint16(2), max: uint16(6) })), ' to 2-6'),
    players(PlayerCount.Range(new PlayerCountRange()), ''),
    release(Alpha(), 'alpha'),
    release(Beta(), 'beta'),
    release(Development(), 'development'),
    release(Discontinued(), 'discontinued'),
    release(Released(), 'released'),
    had(CreationChange.Caption(new P.TorvelRuntime.TorvelString('x')), 'Experience Caption Changed', 'caption'),
    had(CreationChange.Cover(uuid), 'Experience Cover Changed', 'cover'),
    had(
      CreationChange.CoverColor(new P.Rgb.Color(new P.Rgb.Red(1), new P.Rgb.Green(2), new P.Rgb.Blue(3))),
      'Experience Accent Color Changed',
      'accent color',
    ),
    had(CreationChange.Credits(new P.Product.Credits()), 'Experience Credits Changed', 'credits'),
    had(CreationChange.Embargoes(new P.Product.Embargoes()), 'Experience Embargoes Changed', 'embargoes'),
    had(CreationChange.Picture(uuid), 'Experience Picture Changed', 'picture'),
    experience(
      CreationChange.Attachments(attached),
      'Attachment Added',
      'An asset was added as an attachment to The "Nova" experience.',
    ),
    experience(
      CreationChange.Create(new P.Creation.Creation()),
      'Experience Created',
      'An unknown experience was created.',
    ),
    experience(CreationChange.Name(name('Star')), 'Experience Name Changed', 'A creation was renamed to Star.'),
    experience(
      CreationChange.ProductIds(Insert(valueId(1))),
      'Product Added To Creation',
      'The "Nova" experience had The "Offer" product added.',
    ),
    experience(
      CreationChange.ProductIds(Remove(valueId(9))),
      'Product Removed From Creation',
      'The "Nova" experience had An unknown product removed.',
    ),
    list(
      CreationListChange.Create(new P.Creation.CreationList({ name: name('New') })),
      'Experience List Create',
      'The "New" creation list was created.',
    ),
    list(
      CreationListChange.CreationIdList(new P.Id.CreationIdList()),
      'Experience List Reordered',
      'The "Best" creation list was reordered.',
    ),
    list(CreationListChange.Name(name('New')), 'Experience List Name Changed', 'A creation list was renamed to "New".'),
  ])
})

it('describes changes of emojis and reactables', () => {
  const { EmojiChange } = P.Emoji
  const { ReactablesChange } = P.Reaction
  const emoji = changeOf('Emoji')
  const reactables = changeOf('Reactables')
  return expectEvents([
    emoji(
      EmojiChange.Codename(new P.Common.Codename('beam')),
      'Emoji Codename Changed',
      'The "Grin" emoji had its codename changed to "beam".',
    ),
    emoji(EmojiChange.Create(new P.Emoji.Emoji()), 'Emoji Created', 'An unknown emoji was created.'),
    emoji(
      EmojiChange.Kind(P.Emoji.EmojiKind.Asset(uuid)),
      'Emoji Kind Changed',
      'The "Grin" emoji had its kind changed.',
    ),
    emoji(EmojiChange.Name(name('Beam')), 'Emoji Name Changed', 'An emoji was renamed to "Beam".'),
    reactables(
      ReactablesChange.Create(new P.Reaction.Reactables({ name: name('Cats') })),
      'Reactables Created',
      'The "Cats" reactables were created.',
    ),
    reactables(
      ReactablesChange.EmojiIds(Insert(valueId(1))),
      'Reactables Emoji Inserted',
      'The "Grin" emoji was added to the "Moods" reactables.',
    ),
    reactables(
      ReactablesChange.EmojiIds(Remove(valueId(1))),
      'Reactables Emoji Removed',
      'The "Grin" emoji was removed from the "Moods" reactables.',
    ),
    reactables(
      ReactablesChange.Name(name('Cats')),
      'Reactables Name Changed',
      'A reactables had its name changed to "Cats".',
    ),
  ])
})

it('describes changes of catalogs, products and wallets', () => {
  const { CatalogChange, WalletChange } = P.Commerce
  const { ProductChange } = P.Product
  const catalog = changeOf('Catalog')
  const product = changeOf('Product')
  const wallet = changeOf('Wallet')
  const coins = new P.Common.Coins(20n)
  const debit = new P.Commerce.Debit(coins, P.Commerce.DebitKind.Deposit(new P.Commerce.Deposit()))
  return expectEvents([
    catalog(CatalogChange.Create(new P.Commerce.Catalog()), 'Catalog Created', 'An unknown catalog was created.'),
    catalog(CatalogChange.Name(name('Dot')), 'Catalog Name Changed', 'A catalog was renamed to "Dot".'),
    catalog(
      CatalogChange.ProductIds(Insert(valueId(1))),
      'Product Added To Catalog',
      'The "Offer" product was added to the "Pixel" catalog.',
    ),
    catalog(
      CatalogChange.ProductIds(Remove(valueId(1))),
      'Product Removed From Catalog',
      'The "Offer" product was removed from the "Pixel" catalog.',
    ),
    product(ProductChange.Create(new P.Product.Product()), 'Product Created', 'An unknown product was created.'),
    product(
      ProductChange.Kind(P.Product.ProductKind.KitId(new P.Id.KitId(1))),
      'Product Kind Changed',
      'The "Offer" product had its kind changed.',
    ),
    product(ProductChange.Name(name('Deal')), 'Product Name Changed', 'A product was renamed to "Deal".'),
    product(ProductChange.Price(coins), 'Product Price Changed', 'The "Offer" product had its price changed to 20.'),
    wallet(
      WalletChange.Coins(P.Commerce.CoinsChange.Debit(debit)),
      'Wallet Coins Changed',
      'The "Purse" wallet had its number of coins changed.',
    ),
    wallet(WalletChange.Create(new P.Commerce.Wallet()), 'Wallet Created', 'An unknown wallet was created.'),
    wallet(WalletChange.Name(name('Bag')), 'Wallet Name Changed', 'A wallet was renamed to "Bag".'),
  ])
})

it('describes changes of libraries, with a route to their page, and of orders', async () => {
  const { LibraryChange, OrderChange, OrderState } = P.Commerce
  const library = changeOf('Library')
  const order = changeOf('Order')
  const states = ['Cancelled', 'Delivered', 'Paid', 'Pending', 'Refunded'] as const
  const created = LibraryChange.Create(new P.Commerce.Library({ name: name('Shelf') }))
  const route = { name: 'account:library', params: { library: '1' } }
  await expectEvents([
    library(created, 'Library Created', 'A library was created.', route),
    library(LibraryChange.Creator(creator), 'Library Creator Changed', 'Ben is now the creator of A library.', route),
    library(
      LibraryChange.Attachments(attached),
      'Attachment Added',
      'An asset was added as an attachment to a library.',
    ),
    library(LibraryChange.Name(name('Shelf')), ...LACKING),
    order(OrderChange.Attachments(attached), 'Attachment Added', 'An asset was added as an attachment to an order.'),
    order(OrderChange.Create(new P.Commerce.Order()), 'Order Created', 'An order was created.'),
    order(OrderChange.Creator(creator), 'Order Creator Changed', 'Ben is now the creator of An order.'),
    ...states.map(state =>
      order(
        OrderChange.State(OrderState[state]()),
        'Order State Changed',
        `An order had its state changed to ${state.toLowerCase()}.`,
      ),
    ),
  ])
  const groupRoute = { name: 'group:library', params: { group: '5', library: '1' } }
  await expectEvents([library(created, 'Library Created', 'A library was created.', groupRoute)], makers)
})

it('reports missing data for events without an owner, an ID or a change, and for unsupported kinds', async () => {
  const change = P.Asset.AssetChange.Name(name('Owl'))
  const assetId = new P.Id.AssetId(1)
  await expectDescriptions(describeCreatableChange, [
    [CreatableEvent.Asset(new P.Asset.AssetEvent({ assetId, change })), ...LACKING],
  ])
  await expectEvents([
    [CreatableEvent.Asset(new P.Asset.AssetEvent({ change })), ...LACKING],
    [CreatableEvent.Asset(new P.Asset.AssetEvent({ assetId })), ...LACKING],
    [CreatableEvent.Kit(new P.Variant.KitEvent({ kitId: new P.Id.KitId(1) })), ...LACKING],
  ])
})

it('describes entities that are added to or removed from an owner', async () => {
  const terms = {
    AssetIds: 'an Asset',
    CatalogIds: 'a Catalog',
    CreationIds: 'an Experience',
    CreationListIds: 'an Experience List',
    DocumentIds: 'a Document',
    EmojiIds: 'an Emoji',
    GalleryIds: 'a Gallery',
    KitIds: 'a Kit',
    LibraryIds: 'a Library',
    NotebookIds: 'a Notebook',
    OrderIds: 'an Order',
    ProductIds: 'a Product',
    ReactablesIds: 'a Reactables',
    TagListIds: 'a Tag List',
    WalletIds: 'a Wallet',
  } as const
  const cases = (change: typeof Insert, verb: string, where = '') =>
    Object.entries(terms).map(([kind, term]): Case<P.Creatable.CreatablesChange> => {
      const heading = `${term.replace(/^an? /, '')} ${verb === 'added' ? 'Added' : 'Removed'}`
      return [CreatablesChange[kind as keyof typeof terms](change(valueId(1))), heading, `${term} was ${verb}${where}.`]
    })
  const of = (owner?: Owner) => (change: P.Creatable.CreatablesChange) => describeCreatablesChange(change, owner)
  await expectDescriptions(of(ada), cases(Insert, 'added'))
  await expectDescriptions(of(), cases(Remove, 'removed'))
  await expectDescriptions(of(makers), [
    ...cases(Insert, 'added', ' to Makers'),
    ...cases(Remove, 'removed', ' from Makers'),
    [CreatablesChange.TaskListIds(Insert(valueId(1))), ...LACKING],
  ])
})

it('describes attachments of all kinds', async () => {
  const id = { group: new P.Id.GroupId(5), message: new P.Id.MessageId(1), post: new P.Id.PostId(1) }
  const words: [P.Attachment.AttachmentTarget, string][] = [
    [AttachmentTarget.AccountId(new P.Id.AccountId(2)), 'Ben'],
    [AttachmentTarget.AccountId(new P.Id.AccountId(9)), 'An unknown account'],
    [AttachmentTarget.AssetId(new P.Id.AssetId(1)), 'An asset'],
    [AttachmentTarget.CatalogId(new P.Id.CatalogId(1)), 'Pixel'],
    [AttachmentTarget.CatalogId(new P.Id.CatalogId(9)), 'An unknown catalog'],
    [AttachmentTarget.CreationId(new P.Id.CreationId(1)), 'Nova'],
    [AttachmentTarget.CreationId(new P.Id.CreationId(9)), 'An unknown creation'],
    [AttachmentTarget.CreationListId(new P.Id.CreationListId(1)), 'Best'],
    [AttachmentTarget.CreationListId(new P.Id.CreationListId(9)), 'An unknown creation list'],
    [AttachmentTarget.EmojiId(new P.Id.EmojiId(1)), 'Grin'],
    [AttachmentTarget.EmojiId(new P.Id.EmojiId(9)), 'An unknown emoji'],
    [AttachmentTarget.GalleryId(new P.Id.GalleryId(1)), 'A gallery'],
    [AttachmentTarget.GroupId(id.group), 'Makers'],
    [AttachmentTarget.GroupMessageId(new P.Id.GroupMessageId(id.group, id.message)), 'A message in Makers'],
    [AttachmentTarget.GroupPostId(new P.Id.GroupPostId(id.group, id.post)), 'A post in Makers'],
    [
      AttachmentTarget.GroupPostMessageId(new P.Id.GroupPostMessageId(new P.Id.GroupId(9), id.post, id.message)),
      'A message on a post in an unknown group',
    ],
    [AttachmentTarget.LibraryId(new P.Id.LibraryId(1)), 'A library'],
    [AttachmentTarget.OrderId(new P.Id.OrderId(1)), 'An order'],
    [AttachmentTarget.PlayId(new P.Id.PlayId(1)), 'An unknown play'],
    [
      AttachmentTarget.PlayMessageId(new P.Id.PlayMessageId(new P.Id.PlayId(1), id.message)),
      'A message in an unknown play',
    ],
    [AttachmentTarget.ProductId(new P.Id.ProductId(1)), 'The product listing for Nova'],
    [AttachmentTarget.ProductId(new P.Id.ProductId(9)), 'An unknown product'],
    [AttachmentTarget.ReactablesId(new P.Id.ReactablesId(1)), 'Moods'],
    [AttachmentTarget.ReactablesId(new P.Id.ReactablesId(9)), 'An unknown reactables'],
    [AttachmentTarget.WalletId(new P.Id.WalletId(1)), 'Purse'],
    [AttachmentTarget.WalletId(new P.Id.WalletId(9)), 'An unknown wallet'],
  ]
  const wordless: [P.Attachment.AttachmentTarget, string][] = [
    [AttachmentTarget.DocumentId(new P.Id.DocumentId(1)), '.'],
    [AttachmentTarget.TaskListId(new P.Id.TaskListId(1)), ''],
  ]
  const cases = (
    change: typeof AttachmentsChange.Insert,
    heading: string,
    joint: string,
  ): Case<P.Attachment.AttachmentsChange>[] => [
    ...words.map(([target, subject]): Case<P.Attachment.AttachmentsChange> => [
      change(attachment(target)),
      heading,
      `${subject} was ${joint} your account.`,
    ]),
    ...wordless.map(([target, body]): Case<P.Attachment.AttachmentsChange> => [
      change(attachment(target)),
      heading,
      body,
    ]),
  ]
  await expectDescriptions(
    change => describeAttachmentsChange(change, 'your account'),
    [
      ...cases(AttachmentsChange.Insert, 'Attachment Added', 'added as an attachment to'),
      ...cases(AttachmentsChange.Remove, 'Attachment Removed', 'removed as an attachment from'),
    ],
  )
})

it('resolves names for the middle of a sentence and supports plural terms', async () => {
  const names = [resolveProductName(1), resolveProductName(9), resolveEmojiName(), resolveWalletName(1)]
  expect(await Promise.all(names)).toEqual([
    'the product listing for Nova',
    'an unknown product',
    'an unknown emoji',
    'Purse',
  ])
  const routes = { accountName: 'account:assets', groupName: 'group:assets', params: { tab: 'new' } }
  const several = { termIsPlural: true }
  await expectDescriptions(
    change => describeAddedOrRemoved('AssetAdded', 'AssetRemoved', change, 'Assets', makers, routes, several),
    [
      [
        Insert(valueId(1)),
        'Asset Added',
        'Assets were added to Makers.',
        { name: 'group:assets', params: { group: '5', tab: 'new' } },
      ],
      [Remove(valueId(1)), 'Asset Removed', 'Assets were removed from Makers.'],
    ],
  )
})
