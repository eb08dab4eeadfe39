import type * as P from '#protocol'
import { describe, type EventDescription, LACKING_DATA_DESCRIPTION } from './description.ts'
import {
  resolveAccountName,
  resolveCatalogName,
  resolveCreationListName,
  resolveCreationName,
  resolveEmojiName,
  resolveGroupName,
  resolvePlayName,
  resolveProductName,
  resolveReactablesName,
  resolveWalletName,
} from './names.ts'
import { attachmentAddedText, attachmentRemovedText } from './sentences.ts'

const named = (resolve: typeof resolveAccountName) => (id: { value: number }) => resolve(id, { capitalize: true })
const inGroup =
  (what: string) =>
  async ({ groupId }: { groupId: P.Id.GroupId }) =>
    `${what} in ${await resolveGroupName(groupId)}`

/** Complete description body for the targets that have no phrase. */
class CompleteBody {
  constructor(readonly body: string) {}
}
const fullStop = () => new CompleteBody('.')
const nothing = () => new CompleteBody('')

const targetPhrase = (target: P.Attachment.AttachmentTarget) =>
  target.Match<string | Promise<string> | CompleteBody>({
    AccountId: named(resolveAccountName),
    AssetId: () => 'An asset',
    CatalogId: named(resolveCatalogName),
    CreationId: named(resolveCreationName),
    CreationListId: named(resolveCreationListName),
    EmojiId: named(resolveEmojiName),
    GalleryId: () => 'A gallery',
    GroupId: named(resolveGroupName),
    GroupMessageId: inGroup('A message'),
    GroupPostId: inGroup('A post'),
    GroupPostMessageId: inGroup('A message on a post'),
    LibraryId: () => 'A library',
    OrderId: () => 'An order',
    PlayId: named(resolvePlayName),
    PlayMessageId: async ({ playId }) => `A message in ${await resolvePlayName(playId)}`,
    ProductId: named(resolveProductName),
    ReactablesId: named(resolveReactablesName),
    WalletId: named(resolveWalletName),
    DocumentId: fullStop,
    KitId: fullStop,
    NotebookId: fullStop,
    NotebookNoteId: fullStop,
    TagListId: nothing,
    TagListTagId: nothing,
    TaskListId: nothing,
    TaskListTaskId: nothing,
    TaskListTaskMessageId: nothing,
  })

/** Describes an added or removed attachment. `ownerPhrase` names the entity that it belongs to. */
export async function describeAttachmentsChange(
  change: P.Attachment.AttachmentsChange,
  ownerPhrase: string,
): Promise<EventDescription> {
  const { target } = change.value
  if (!target) return LACKING_DATA_DESCRIPTION
  const phrase = await targetPhrase(target)
  const [heading, text] = change.IsOfKind('Insert')
    ? (['AttachmentAdded', attachmentAddedText] as const)
    : (['AttachmentRemoved', attachmentRemovedText] as const)
  return describe(heading, phrase instanceof CompleteBody ? phrase.body : text(phrase, ownerPhrase))
}
