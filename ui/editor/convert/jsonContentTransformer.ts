import type { Editor, JSONContent } from '@tiptap/core'
import type * as P from '#protocol'
import { isNotBlank } from '#client/util/text.ts'
import { isWebAddress } from '../links.ts'
import { MarkName, NodeName } from '../model/names.ts'
import { DisplayElementBuilder as build } from './displayElementBuilder.ts'

type Element = P.Display.Element
type Result = Element | Element[] | null
type Mark = NonNullable<JSONContent['marks']>[number]

/** An attribute as a number; a blank one is none. */
function numberOf(node: JSONContent, attribute: string) {
  const given = node.attrs?.[attribute]
  const number = given == null || String(given).trim() === '' ? Number.NaN : Number(given)
  return Number.isNaN(number) ? null : number
}
const withNumber = (attribute: string, create: (id: number) => Element) => (node: JSONContent) => {
  const id = numberOf(node, attribute)
  return id === null ? null : create(id)
}
const block = (create: (children: Element[]) => Element) => (node: JSONContent) => create(convertChildren(node.content))

function convertDetails({ content = [] }: JSONContent) {
  const [summary, body] = [NodeName.DetailsSummary, NodeName.DetailsContent].map(name =>
    content.find(({ type }) => type === name),
  )
  return summary || body ? build.createDetails(convertChildren(summary?.content), convertChildren(body?.content)) : null
}
/** A picture that is still on its way up is left out. */
function convertImage({ attrs }: JSONContent) {
  if (attrs?.uuid) return build.createUploadedImage(attrs.uuid)
  return isNotBlank(attrs?.customSource) ? build.createImage(attrs.customSource) : null
}

const NODES: Record<string, (node: JSONContent) => Result> = {
  [NodeName.BlockPlaceholder]: () => null,
  [NodeName.BlockQuote]: block(build.createBlockQuotes),
  [NodeName.BulletList]: block(build.createUnorderedList),
  [NodeName.OrderedList]: block(build.createOrderedList),
  [NodeName.ListItem]: ({ content }) => convertChildren(content),
  [NodeName.Paragraph]: block(build.createBlock),
  [NodeName.Heading]: node => build.createHeading(convertChildren(node.content), node.attrs?.level),
  [NodeName.CodeBlock]: ({ content }) => (content?.[0]?.text ? build.createCodeBlock(content[0].text) : null),
  [NodeName.Details]: convertDetails,
  [NodeName.CustomEmoji]: withNumber('emojiId', build.createCustomEmoji),
  [NodeName.StandardEmoji]: ({ attrs }) => (attrs?.emojiName ? build.createStandardEmoji(attrs.emojiName) : null),
  [NodeName.Mention]: withNumber('id', build.createMention),
  [NodeName.TaggedGroup]: withNumber('groupId', build.createTaggedGroup),
  [NodeName.MImage]: convertImage,
  [NodeName.KeptElement]: ({ attrs }) => attrs?.element ?? null,
}

function applyTextStyle(inner: Element, attrs: Mark['attrs'] = {}) {
  let styled = inner
  if (attrs.backgroundColor) styled = build.createBackgroundColor(attrs.backgroundColor, [styled])
  if (attrs.color) styled = build.createColor(attrs.color, [styled])
  if (attrs.fontFamily) styled = build.createFont(attrs.fontFamily, [styled])
  return styled
}

/** Each wraps what the marks before it built; code and links stand for the text alone. */
const MARKS: Record<string, (inner: Element, text: string, mark: Mark) => Element> = {
  [MarkName.Bold]: inner => build.createBold([inner]),
  [MarkName.Italic]: inner => build.createItalic([inner]),
  [MarkName.Strike]: inner => build.createStrikethrough([inner]),
  [MarkName.Subscript]: inner => build.createSubscript([inner]),
  [MarkName.Superscript]: inner => build.createSuperscript([inner]),
  [MarkName.Underline]: inner => build.createUnderline([inner]),
  [MarkName.MSpoiler]: inner => build.createSpoiler([inner]),
  [MarkName.Code]: (_, text) => build.createInlineCode(text),
  [MarkName.Link]: (_, text, { attrs }) => build.createLink(attrs?.href ?? '', text),
  [MarkName.TextStyle]: (inner, _, { attrs }) => applyTextStyle(inner, attrs),
}
const convertText = (text: string, marks: Mark[] = []) =>
  marks.reduce((inner, mark) => MARKS[mark.type]?.(inner, text, mark) ?? inner, build.createText(text))

function convertJSONNode(node: JSONContent): Element[] {
  const convert = NODES[node.type ?? '']
  const result = convert ? convert(node) : node.text ? convertText(node.text, node.marks) : null
  return result ? [result].flat() : []
}
/** A text that is nothing but a web address becomes a link. */
const convertChildren = (content: JSONContent[] = []): Element[] =>
  content.flatMap(node =>
    node.type === NodeName.Text && node.text && isWebAddress(node.text)
      ? build.createLink(node.text)
      : convertJSONNode(node),
  )

const toTorvelFromJSONContent = (doc: JSONContent) => build.createRoot((doc.content ?? []).flatMap(convertJSONNode))

/** From the editor's document to what is sent. What has no counterpart is dropped. */
export const JSONContentTransformer = {
  convertJSONNodeContent: convertChildren,
  convertJSONNode,
  toTorvelFromJSONContent,
  toTorvel: (editor: Editor) => toTorvelFromJSONContent(editor.getJSON()),
}
