import type * as P from '#protocol'
import type { CreatableKind } from '../model/creatableKinds.ts'
import type { Owner } from '../model/owner.ts'
import { useAssetStore } from '../stores/asset.ts'
import { useCommerceStore } from '../stores/commerce.ts'
import { useExperienceStore } from '../stores/experience.ts'
import { useGalleryStore } from '../stores/gallery.ts'
import { useReactablesStore } from '../stores/reactables.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { withIndefiniteArticle } from '../util/text.ts'
import { describeAttachmentsChange } from './attachments.ts'
import { type Described, type DescribedRoute, describe, type EventDescription, undescribed } from './description.ts'
import type { HeadingKey } from './headings.ts'
import { creatingEntityRoute } from './routes.ts'
import {
  describeCreatorChange,
  describePlayerCountChange,
  describeStateChange,
  describeVisibilityChange,
  entityPhrase,
  namedEntityPhrase,
  toRange,
} from './sentences.ts'

interface Kind {
  kind: CreatableKind
  /** The noun for this kind in sentences. */
  term: string
  /** Returns the entity, for its name. Without this function, sentences say "A library", for example. */
  find?(id: AnyId): { name: string } | null
  /** Whether the phrase for the entity starts with a lowercase letter in the middle of a sentence. */
  lowerWithin?: boolean
  /** Phrase for the owner of an attachment, if sentences about attachments don't name the entity. */
  attachedTo?: string
  route?(owner: Owner | null, id: AnyId): DescribedRoute | undefined
}

/** The phrases for a changed entity, and its heading and route. */
interface Subject {
  heading: HeadingKey
  term: string
  /** Phrase for the start of a sentence. */
  name: string
  /** Phrase for the middle of a sentence. */
  inner: string
  attachedTo: string
  route?: DescribedRoute
}

type Sentence<Value> = (subject: Subject, value: Value) => Described
type KindsOf<Change> = Change extends P.TorvelRuntime.TorvelUnion<infer Kinds> ? Kinds : never
type Sentences<Change> = { [K in keyof KindsOf<Change>]: Sentence<KindsOf<Change>[K]> }
type Describe<Change> = (change: Change, owner: Owner | null, id: AnyId) => Promise<EventDescription>

const createDescriber =
  <Change extends { readonly is: string; value: unknown }>(
    { kind, term, find, lowerWithin, attachedTo, route }: Kind,
    sentences: Sentences<Change>,
  ): Describe<Change> =>
  async (change, owner, id) => {
    const model = find?.(id)
    const name = find ? entityPhrase(model, term) : withIndefiniteArticle(term, { uppercase: true })
    const inner = lowerWithin ? entityPhrase(model, term, { capitalize: false }) : name
    const sentence = sentences[change.is as keyof Sentences<Change>] as Sentence<unknown>
    const subject = {
      heading: `${kind}${change.is}` as HeadingKey,
      term,
      name,
      inner,
      attachedTo: attachedTo ?? inner,
      route: route?.(owner, id),
    }
    return sentence(subject, change.value)
  }

// ---- Sentences about many kinds

const describeFieldChange =
  (what: string): Sentence<unknown> =>
  ({ heading, name }) =>
    describe(heading, `${name} had its ${what} changed.`)
const visibility: Sentence<P.Common.Visibility> = ({ heading, name }, value) =>
  describeVisibilityChange(heading, name, value)

/** Sentences that all kinds share. */
const owned = {
  Attachments: ({ attachedTo }, change) => describeAttachmentsChange(change, attachedTo),
  Creator: ({ heading, name, route }, creator) => describeCreatorChange(heading, name, creator, route),
} satisfies Partial<Sentences<P.Commerce.OrderChange>>

/** Sentences that all named kinds share. */
const common = {
  ...owned,
  Create: ({ heading, term }: Subject, record: { name?: P.Common.Name }) =>
    describe(heading, `${namedEntityPhrase(record.name?.value, term)} was created.`),
  Name: ({ heading, term }: Subject, { value }: P.Common.Name) =>
    describe(heading, `${withIndefiniteArticle(term, { uppercase: true })} was renamed to "${value}".`),
  State: ({ heading, name }: Subject, state: P.Common.State) => describeStateChange(heading, name, state),
}

/** Describes the creation of an entity of an unnamed kind. */
const createdUnnamed: Sentence<unknown> = ({ heading, name, route }) => describe(heading, `${name} was created.`, route)

const product = (id: AnyId) => entityPhrase(useCommerceStore().getProduct(id), 'product')
const content =
  (
    heading: 'CatalogProduct' | 'GalleryAsset' | 'ReactablesEmoji',
    phrase: (id: AnyId) => string,
  ): Sentence<P.Common.EntryChange> =>
  ({ inner }, change) =>
    change.IsOfKind('Insert')
      ? describe(`${heading}Inserted`, `${phrase(change.value)} was added to ${inner}.`)
      : describe(`${heading}Removed`, `${phrase(change.value)} was removed from ${inner}.`)

// ---- The kinds

export const describeAssetChange = createDescriber<P.Asset.AssetChange>(
  { kind: 'Asset', term: 'asset', find: id => useAssetStore().getAsset(id), attachedTo: 'an asset' },
  { ...common, Kind: describeFieldChange('kind'), Visibility: visibility },
)

export const describeCatalogChange = createDescriber<P.Commerce.CatalogChange>(
  { kind: 'Catalog', term: 'catalog', find: id => useCommerceStore().getCatalog(id), lowerWithin: true },
  {
    ...common,
    Description: describeFieldChange('description'),
    ProductIds: content('CatalogProduct', product),
    Visibility: visibility,
  },
)

const RELEASES = {
  Alpha: 'alpha',
  Beta: 'beta',
  Development: 'development',
  Discontinued: 'discontinued',
  Released: 'released',
}
export const describeCreationChange = createDescriber<P.Creation.CreationChange>(
  { kind: 'Creation', term: 'experience', find: id => useExperienceStore().getExperience(id) },
  {
    ...common,
    AgeRange: ({ heading, name }, range) => describe(heading, `${name} had its age range changed${toRange(range)}.`),
    Caption: describeFieldChange('caption'),
    Cover: describeFieldChange('cover'),
    CoverColor: describeFieldChange('accent color'),
    Credits: describeFieldChange('credits'),
    Description: describeFieldChange('description'),
    Embargoes: describeFieldChange('embargoes'),
    Name: ({ heading }, { value }) => describe(heading, `A creation was renamed to ${value}.`),
    Picture: describeFieldChange('picture'),
    PlayerCount: ({ heading, name }, count) => describePlayerCountChange(heading, name, count),
    ProductIds: ({ name }, change) =>
      change.IsOfKind('Insert')
        ? describe('CreationProductInserted', `${name} had ${product(change.value)} added.`)
        : describe('CreationProductRemoved', `${name} had ${product(change.value)} removed.`),
    ReleaseStatus: ({ heading, name }, status) =>
      describe(heading, `${name} had its release status changed to ${RELEASES[status.is]}.`),
    Visibility: visibility,
  },
)

export const describeCreationListChange = createDescriber<P.Creation.CreationListChange>(
  { kind: 'CreationList', term: 'creation list', find: id => useExperienceStore().getExperienceList(id) },
  {
    ...common,
    CreationIdList: ({ heading, name }) => describe(heading, `${name} was reordered.`),
    Description: describeFieldChange('description'),
    Visibility: visibility,
  },
)

export const describeEmojiChange = createDescriber<P.Emoji.EmojiChange>(
  { kind: 'Emoji', term: 'emoji', find: id => useReactablesStore().getEmoji(id) },
  {
    ...common,
    Codename: ({ heading, name }, { value }) => describe(heading, `${name} had its codename changed to "${value}".`),
    Kind: describeFieldChange('kind'),
    Visibility: visibility,
  },
)

export const describeGalleryChange = createDescriber<P.Asset.GalleryChange>(
  { kind: 'Gallery', term: 'gallery', find: id => useGalleryStore().getGallery(id), lowerWithin: true },
  {
    ...common,
    AssetIds: content('GalleryAsset', id => entityPhrase(useAssetStore().getAsset(id), 'asset')),
    Visibility: visibility,
  },
)

export const describeLibraryChange = createDescriber<P.Commerce.LibraryChange>(
  {
    kind: 'Library',
    term: 'library',
    attachedTo: 'a library',
    route: (owner, id) =>
      creatingEntityRoute(owner, 'account:library', 'group:library', { library: String(idValue(id)) }),
  },
  {
    ...owned,
    Create: createdUnnamed,
    Description: undescribed,
    Licenses: undescribed,
    Name: undescribed,
    State: undescribed,
    Visibility: undescribed,
  },
)

const ORDER_STATES = {
  Cancelled: 'cancelled',
  Delivered: 'delivered',
  Paid: 'paid',
  Pending: 'pending',
  Refunded: 'refunded',
}
const describeOrder = createDescriber<P.Commerce.OrderChange>(
  { kind: 'Order', term: 'order', attachedTo: 'an order' },
  {
    ...owned,
    Create: createdUnnamed,
    State: ({ heading, name }, state) =>
      describe(heading, `${name} had its state changed to ${ORDER_STATES[state.is]}.`),
  },
)
export const describeOrderChange = (change: P.Commerce.OrderChange) => describeOrder(change, null, 0)

export const describeProductChange = createDescriber<P.Product.ProductChange>(
  { kind: 'Product', term: 'product', find: id => useCommerceStore().getProduct(id) },
  {
    ...common,
    Description: describeFieldChange('description'),
    Kind: describeFieldChange('kind'),
    Price: ({ heading, name }, { value }) => describe(heading, `${name} had its price changed to ${value}.`),
    Visibility: visibility,
  },
)

export const describeReactablesChange = createDescriber<P.Reaction.ReactablesChange>(
  { kind: 'Reactables', term: 'reactables', find: id => useReactablesStore().getReactables(id), lowerWithin: true },
  {
    ...common,
    Create: ({ heading, term }, record) =>
      describe(heading, `${namedEntityPhrase(record.name?.value, term)} were created.`),
    Description: describeFieldChange('description'),
    EmojiIds: content('ReactablesEmoji', id => entityPhrase(useReactablesStore().getEmoji(id), 'emoji')),
    Name: ({ heading }, { value }) => describe(heading, `A reactables had its name changed to "${value}".`),
    Visibility: visibility,
  },
)

export const describeWalletChange = createDescriber<P.Commerce.WalletChange>(
  { kind: 'Wallet', term: 'wallet', find: id => useCommerceStore().getWallet(id) },
  { ...common, Coins: describeFieldChange('number of coins'), Description: describeFieldChange('description') },
)
