import * as P from '#protocol'
import { type AnyId, idValue } from '../util/ids.ts'

/** The kinds of attachments: target kind, record field, and the set's properties for the IDs and for the check. */
const KINDS = [
  ['AccountId', 'accounts', 'accountIds', 'hasAccount'],
  ['AssetId', 'assets', 'assetIds', 'hasAsset'],
  ['CatalogId', 'catalogs', 'catalogIds', 'hasCatalog'],
  ['CreationId', 'creations', 'creationIds', 'hasCreation'],
  ['CreationListId', 'creationLists', 'creationListIds', 'hasCreationList'],
  ['EmojiId', 'emojis', 'emojiIds', 'hasEmoji'],
  ['GalleryId', 'galleries', 'galleryIds', 'hasGallery'],
  ['GroupId', 'groups', 'groupIds', 'hasGroup'],
  ['LibraryId', 'libraries', 'libraryIds', 'hasLibrary'],
  ['OrderId', 'orders', 'orderIds', 'hasOrder'],
  ['PlayId', 'plays', 'playIds', 'hasPlay'],
  ['ProductId', 'products', 'productIds', 'hasProduct'],
  ['ReactablesId', 'reactables', 'reactablesIds', 'hasReactables'],
  ['WalletId', 'wallets', 'walletIds', 'hasWallet'],
] as const
type Kind = (typeof KINDS)[number]

export class AttachmentEntry {
  torvelAttachment: P.Attachment.Attachment
  constructor(attachment: P.Attachment.Attachment) {
    this.torvelAttachment = attachment
  }
}

type Entries = Map<number, AttachmentEntry>
type Maps = { readonly [K in Kind as K[1]]: ReadonlyMap<number, AttachmentEntry> }
type IdLists = { readonly [K in Kind as K[2]]: number[] }
type Tests = { [K in Kind as K[3]]: (id: AnyId) => boolean }

const NO_ENTRIES: ReadonlyMap<number, AttachmentEntry> = new Map()
const fieldOf = (target?: P.Attachment.AttachmentTarget) => KINDS.find(([kind]) => kind === target?.is)?.[1]

/** The attachments of an entity, with a map for each kind. */
export interface AttachmentSet extends Maps, IdLists, Tests {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the members come from the table
export class AttachmentSet {
  /** Has maps only for the kinds that were attached, since there are many messages and most have no attachments. */
  readonly entriesByField = new Map<Kind[1], Entries>()
  constructor(record?: P.Attachment.Attachments) {
    for (const [kind, field] of KINDS) {
      const attachments = record?.[field]
      if (!attachments?.IsOfKind('Actual')) continue
      for (const [id, label] of attachments.value) {
        const target = P.Attachment.AttachmentTarget[kind](new P.Id[kind](id.value))
        this.attach(field, id.value, new P.Attachment.Attachment(label, target))
      }
    }
  }
  private attach(field: Kind[1], id: number, attachment: P.Attachment.Attachment) {
    if (!this.entriesByField.has(field)) this.entriesByField.set(field, new Map())
    this.entriesByField.get(field)!.set(id, new AttachmentEntry(attachment))
  }
  hasAttachment(wanted: P.Attachment.Attachment | P.Attachment.AttachmentTarget) {
    const target = wanted instanceof P.Attachment.Attachment ? wanted.target : wanted
    const field = fieldOf(target)
    return field ? this[field].has(idValue(target!.value as AnyId)) : false
  }
  update(change: P.Attachment.AttachmentsChange) {
    const { target } = change.value
    const field = fieldOf(target)
    if (!field) return
    const id = idValue(target!.value as AnyId)
    if (change.IsOfKind('Insert')) this.attach(field, id, change.value)
    else this.entriesByField.get(field)?.delete(id)
  }
}

for (const [, field, ids, test] of KINDS) {
  Object.defineProperties(AttachmentSet.prototype, {
    [field]: {
      get(this: AttachmentSet) {
        return this.entriesByField.get(field) ?? NO_ENTRIES
      },
    },
    [ids]: {
      get(this: AttachmentSet) {
        return [...this[field].keys()]
      },
    },
  })
  AttachmentSet.prototype[test] = function (id) {
    return this[field].has(idValue(id))
  }
}
