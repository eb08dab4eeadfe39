import type { JSONContent } from '@tiptap/core'
import { LocatedError } from '#client/util/errors.ts'
import { type AnyId, idValue } from '#client/util/ids.ts'
import type { Color } from '#ui/kit/base/colorUtil.ts'
import { type HeadingLevel, headingLevel } from './headings.ts'
import { GROUP_TYPE_ID, MarkName, NodeName, PROFILE_TYPE_ID } from './names.ts'
import { textBackground } from './palette.ts'

type Content = JSONContent | JSONContent[]
type Mark = NonNullable<JSONContent['marks']>[number]
/** A picture that only this page can read: a file, or a local address, which some browsers paste instead of a file. */
export type LocalPicture = File | { address: string }
export interface ImageAttributes {
  /** Address of an external picture. */
  customSource?: string | null
  /** Chosen by the user, and still to be uploaded. */
  file?: LocalPicture | null
  uuid?: string | null
}

const formatContent = (content?: Content) => (content && !Array.isArray(content) ? [content] : content)

const createNode = (type: string, content?: Content, attrs?: Record<string, unknown>): JSONContent => ({
  type,
  ...(attrs && { attrs }),
  ...(content && { content: formatContent(content) }),
})

const wrapInListItems = (content?: Content) =>
  formatContent(content)?.map(item => (item.type === NodeName.ListItem ? item : createNode(NodeName.ListItem, item)))

const createText = (text = ''): JSONContent => ({ type: NodeName.Text, text })
const createParagraph = (content?: Content) => createNode(NodeName.Paragraph, content)

/** Adds a mark to the given nodes, in place. */
function applyMarkToContent<C extends Content>(content: C, mark?: Mark): C {
  if (!mark) throw new LocatedError('JSONContentBuilder/applyMarkToContent', 'Called without a mark.')
  for (const node of formatContent(content)!) (node.marks ??= []).push(mark)
  return content
}

const marker =
  (type: MarkName) =>
  <C extends Content>(content: C) =>
    applyMarkToContent(content, { type })
const styler =
  <V>(attribute: string, text: (value: V) => string) =>
  <C extends Content>(content: C, value: V) =>
    applyMarkToContent(content, { type: MarkName.TextStyle, attrs: { [attribute]: text(value) } })
const asIs = (text: string) => text

/** Builds nodes and marks in the format that the editor loads. */
export const JSONContentBuilder = {
  formatContent,
  wrapInListItems,
  createNode,
  createText,
  createParagraph,
  createHeading: (level: HeadingLevel, content?: Content) => createNode(NodeName.Heading, content, { level }),
  createBlockQuote: (content?: Content) => createNode(NodeName.BlockQuote, content),
  createListItem: (content?: Content) => createNode(NodeName.ListItem, content),
  createOrderedList: (items?: Content) => createNode(NodeName.OrderedList, wrapInListItems(items), { start: 1 }),
  createUnorderedList: (items?: Content) => createNode(NodeName.BulletList, wrapInListItems(items)),
  createCodeBlock: (text?: string) => createNode(NodeName.CodeBlock, text ? createText(text) : undefined),
  createDetails: (summary?: Content, content: Content = createParagraph()) =>
    createNode(NodeName.Details, [
      createNode(NodeName.DetailsSummary, summary),
      createNode(NodeName.DetailsContent, content),
    ]),

  createImage: ({ customSource, file, uuid }: ImageAttributes) =>
    createNode(NodeName.MImage, undefined, { customSource, file, uuid }),
  createCustomEmoji: (id: AnyId) => createNode(NodeName.CustomEmoji, undefined, { emojiId: String(idValue(id)) }),
  createStandardEmoji: (emojiName: string) => createNode(NodeName.StandardEmoji, undefined, { emojiName }),
  createMention: (accountId: AnyId) =>
    createNode(NodeName.Mention, undefined, { id: idValue(accountId), torvelType: PROFILE_TYPE_ID }),
  createTaggedGroup: (groupId: AnyId) =>
    createNode(NodeName.TaggedGroup, undefined, { groupId: idValue(groupId), torvelType: GROUP_TYPE_ID }),
  createInlineCode: (text: string) => applyMarkToContent(createText(text), { type: MarkName.Code }),
  createLink: (text: string, href: string) =>
    applyMarkToContent(createText(text), { type: MarkName.Link, attrs: { href, target: '_blank' } }),

  applyMarkToContent,
  applyBold: marker(MarkName.Bold),
  applyItalics: marker(MarkName.Italic),
  applyStrikethrough: marker(MarkName.Strike),
  applySubscript: marker(MarkName.Subscript),
  applySuperscript: marker(MarkName.Superscript),
  applyUnderline: marker(MarkName.Underline),
  applySpoiler: marker(MarkName.MSpoiler),
  applyColor: styler('color', asIs),
  applyBackgroundColor: styler('backgroundColor', (color: Color) => textBackground(color)),
  applyFont: styler('fontFamily', asIs),
  /** Creates a heading, since the editor has no mark for font sizes. */
  applyFontSize: (content: Content, size: number) =>
    createNode(NodeName.Heading, content, { level: headingLevel(size) }),
}
