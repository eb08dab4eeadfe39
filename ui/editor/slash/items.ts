import type { Editor, JSONContent } from '@tiptap/core'
import { type TextKeyIn, t } from '#ui/kit/i18n/i18n.ts'
import { getCameraManager } from '#ui/kit/platform/camera.ts'
import { JSONContentBuilder as build } from '../model/jsonContentBuilder.ts'
import { BlockIdentifier, NodeName } from '../model/names.ts'
import { supportsPart } from '../schema/vocabulary.ts'

type BlockText = TextKeyIn<'modules.textEditor', '.description'>
interface Item {
  identifier: BlockIdentifier
  icon: string
  title: string
  /** Common prefix of the translation keys for the item's texts. */
  textKey: `modules.textEditor.${BlockText}`
}
interface BlockItem extends Item {
  type: 'block'
  /** Markdown that can be typed instead. */
  markdown?: string
  getJSONContent(content?: JSONContent | JSONContent[]): JSONContent
}
interface CustomItem extends Item {
  type: 'custom'
  /** The node that the item inserts. */
  part: NodeName
  onSelect(editor: Editor): void
}
export type CommandListItem = BlockItem | CustomItem

const item = (identifier: BlockIdentifier, icon: string, key: BlockText): Item => {
  const textKey = `modules.textEditor.${key}` as const
  return { identifier, icon, textKey, title: t(`${textKey}.name`) }
}
const block = (given: Item, getJSONContent: BlockItem['getJSONContent'], markdown?: string): BlockItem => ({
  ...given,
  type: 'block',
  markdown,
  getJSONContent,
})
const custom = (given: Item, part: NodeName, onSelect: CustomItem['onSelect']): CustomItem => ({
  ...given,
  type: 'custom',
  part,
  onSelect,
})

/** Asks the user for a picture and inserts it at the caret. */
export async function addPhoto(editor: Editor | null | undefined) {
  const photo = await getCameraManager()?.requestPhoto()
  if (photo) editor?.commands.uploadImage(photo)
}

const Id = BlockIdentifier
const paragraph = (content?: JSONContent | JSONContent[]) => build.createParagraph(content)

export const SLASH_COMMAND_ITEMS: CommandListItem[] = [
  block(item(Id.HeadingOne, 'heading', 'block.headingOne'), content => build.createHeading(1, content), '#'),
  block(item(Id.HeadingTwo, 'heading', 'block.headingTwo'), content => build.createHeading(2, content), '##'),
  block(item(Id.HeadingThree, 'heading', 'block.headingThree'), content => build.createHeading(3, content), '###'),
  block(item(Id.Text, 'text', 'block.text'), paragraph),
  custom(item(Id.Image, 'image', 'block.image'), NodeName.MImage, addPhoto),
  custom(item(Id.Gif, 'gif', 'block.gif'), NodeName.MImage, editor =>
    editor.chain().focus().requestGifSelection().run(),
  ),
  custom(item(Id.Emoji, 'face-smile', 'inline.emoji'), NodeName.CustomEmoji, editor =>
    editor.chain().focus().requestEmojiSelection().run(),
  ),
  block(
    item(Id.Blockquote, 'quote-left', 'inline.blockquote'),
    content => build.createBlockQuote(paragraph(content)),
    '>',
  ),
  block(
    item(Id.BulletedList, 'list-ul', 'block.bulletedList'),
    content => build.createUnorderedList(paragraph(content)),
    '-',
  ),
  block(
    item(Id.NumberedList, 'list-ol', 'block.numberedList'),
    content => build.createOrderedList(paragraph(content)),
    '1.',
  ),
  block(item(Id.CodeBlock, 'code', 'block.codeBlock'), () => build.createCodeBlock(), '```'),
  block(item(Id.Details, 'list-tree', 'block.details'), content =>
    build.createDetails(undefined, content && paragraph(content)),
  ),
]

/** Returns the items that "/" and the block grip offer, in this order. */
export const itemsFor = (editor: Editor) =>
  SLASH_COMMAND_ITEMS.filter(known => known.type === 'block' || supportsPart(editor, known.part))

export const itemOf = (identifier: BlockIdentifier) =>
  SLASH_COMMAND_ITEMS.find(known => known.identifier === identifier)!
