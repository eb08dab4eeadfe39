import * as P from '#protocol'
import { type AnyId, idValue } from '../util/ids.ts'

/** What can be attached: the target's kind, the record's field, and the names of the set's id list and test. */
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

type Maps = { [K in Kind as K[1]]: Map<number, AttachmentEntry> }
type IdLists = { readonly [K in Kind as K[2]]: number[] }
type Tests = { [K in Kind as K[3]]: (id: AnyId) => boolean }

/** What is attached to an entity: one map for each kind. */
export interface AttachmentSet extends Maps, IdLists, Tests {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the members come from the table
export class AttachmentSet {
  constructor(record?: P.Attachment.Attachments) {
    for (const [kind, field] of KINDS) {
      this[field] = new Map()
      const held = record?.[field]
      if (!held?.IsOfKind('Actual')) continue
      for (const [id, label] of held.value) {
        const target = P.Attachment.AttachmentTarget[kind](new P.Id[kind](id.value))
        this[field].set(id.value, new AttachmentEntry(new P.Attachment.Attachment(label, target)))
      }
    }
  }
  /** The map for a target and its id there; nothing for kinds that are not kept. */
  find(target?: P.Attachment.AttachmentTarget): [Map<number, AttachmentEntry>, number] | null {
    const row = KINDS.find(([kind]) => kind === target?.is)
    return row ? [this[row[1]], idValue(target!.value as AnyId)] : null
  }
  hasAttachment(wanted: P.Attachment.Attachment | P.Attachment.AttachmentTarget) {
    const [map, id] = this.find(wanted instanceof P.Attachment.Attachment ? wanted.target : wanted) ?? []
    return map?.has(id!) ?? false
  }
  update(change: P.Attachment.AttachmentsChange) {
    const [map, id] = this.find(change.value.target) ?? []
    if (change.IsOfKind('Insert')) map?.set(id!, new AttachmentEntry(change.value))
    else map?.delete(id!)
  }
}

for (const [, field, ids, test] of KINDS) {
  Object.defineProperty(AttachmentSet.prototype, ids, {
    get(this: AttachmentSet) {
      return [...this[field].keys()]
    },
  })
  AttachmentSet.prototype[test] = function (id) {
    return this[field].has(idValue(id))
  }
}
