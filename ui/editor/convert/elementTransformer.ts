import type { JSONContent } from '@tiptap/core'
import { getNumericNodeAttribute } from '../model/document.ts'
import { MarkName, NodeName } from '../model/names.ts'

type Mark = NonNullable<JSONContent['marks']>[number]
type Wrapper<E> = (children?: E[]) => E

/** Functions that create the elements which messages and looks have in common. */
interface Builder<E> {
  createBlock: Wrapper<E>
  createBlockQuotes: Wrapper<E>
  createBold: Wrapper<E>
  createItalic: Wrapper<E>
  createOrderedList: Wrapper<E>
  createSpoiler: Wrapper<E>
  createStrikethrough: Wrapper<E>
  createSubscript: Wrapper<E>
  createSuperscript: Wrapper<E>
  createUnderline: Wrapper<E>
  createUnorderedList: Wrapper<E>
  createText(text: string): E
  createCodeBlock(text: string): E
  createInlineCode(text: string): E
  createBackgroundColor(color: string, children: E[]): E
  createFont(name: string, children: E[]): E
  createHeading(children: E[], level?: number): E
  createDetails(summary: E[], content: E[]): E
}
type OwnNode =
  | NodeName.CustomEmoji
  | NodeName.UnsupportedElement
  | NodeName.Mention
  | NodeName.MImage
  | NodeName.StandardEmoji
  | NodeName.TaggedGroup
/** Applies a mark: wraps the inner element, or creates a new one from the text alone. */
type ApplyMark<E> = (inner: E, text: string, mark: Mark) => E

/** Conversions that differ between messages and looks; null for nodes and links that the format doesn't support. */
interface Vocabulary<E> {
  nodes: Record<OwnNode, ((node: JSONContent) => E | null) | null>
  link: ApplyMark<E> | null
  createColor(color: string, children: E[]): E
  /** Adds the links of a line, and corrects misleading ones, before it is sent. */
  linkTexts?(line: JSONContent[]): JSONContent[]
}

/** Returns a converter for nodes that refer to something by a numeric ID. Nodes without the ID are dropped. */
export const withNumber =
  <E>(attribute: string, create: (id: number) => E) =>
  (node: JSONContent) => {
    const id = getNumericNodeAttribute(node, attribute)
    return id === null ? null : create(id)
  }

/** Marks that apply only to text, and can't contain other elements. */
const FOR_TEXT = new Set<string>([MarkName.Code, MarkName.Link])
const HARD_BREAK = 'hardBreak'
/** Splits a text at its line breaks, since the sent format doesn't support them within a block. */
function linesOf(content: JSONContent[] = []) {
  const lines: JSONContent[][] = [[]]
  for (const node of content) {
    if (node.type === HARD_BREAK) lines.push([])
    else lines.at(-1)!.push(node)
  }
  return lines
}

/** Creates functions that convert the editor's document to elements. Nodes without a counterpart are dropped. */
export function createElementTransformer<E extends object>(build: Builder<E>, own: Vocabulary<E>) {
  const block = (create: Wrapper<E>) => (node: JSONContent) => create(convertJSONNodeContent(node.content))

  function convertDetails({ content = [] }: JSONContent) {
    const [summary, body] = [NodeName.DetailsSummary, NodeName.DetailsContent].map(name =>
      content.find(({ type }) => type === name),
    )
    if (!summary && !body) return null
    return build.createDetails(convertJSONNodeContent(summary?.content), convertJSONNodeContent(body?.content))
  }
  const nodes: Record<NodeName, ((node: JSONContent) => E | E[] | null) | null> = {
    [NodeName.BlockQuote]: block(build.createBlockQuotes),
    [NodeName.BulletList]: block(build.createUnorderedList),
    [NodeName.OrderedList]: block(build.createOrderedList),
    [NodeName.ListItem]: ({ content }) => convertJSONNodeContent(content),
    [NodeName.Paragraph]: ({ content }) =>
      linesOf(content).map(line => build.createBlock(convertJSONNodeContent(line))),
    [NodeName.Heading]: ({ attrs, content }) =>
      linesOf(content).map(line => build.createHeading(convertJSONNodeContent(line), attrs?.level)),
    [NodeName.CodeBlock]: ({ content }) => (content?.[0]?.text ? build.createCodeBlock(content[0].text) : null),
    [NodeName.Details]: convertDetails,
    ...own.nodes,
    // Text is converted with its marks, and the parts of a toggle list with their list.
    [NodeName.Text]: null,
    [NodeName.DetailsSummary]: null,
    [NodeName.DetailsContent]: null,
    [NodeName.BlockPlaceholder]: null,
    [NodeName.Link]: null,
    [NodeName.TaggedPost]: null,
  }

  function applyTextStyle(inner: E, attrs: Mark['attrs'] = {}) {
    let styled = inner
    if (attrs.backgroundColor) styled = build.createBackgroundColor(attrs.backgroundColor, [styled])
    if (attrs.color) styled = own.createColor(attrs.color, [styled])
    if (attrs.fontFamily) styled = build.createFont(attrs.fontFamily, [styled])
    return styled
  }
  const wrap = (create: Wrapper<E>) => (inner: E) => create([inner])
  /** Each mark wraps the result of the marks before it. Code and links replace that result with the text alone. */
  const marks: Record<MarkName, ApplyMark<E> | null> = {
    [MarkName.Bold]: wrap(build.createBold),
    [MarkName.Italic]: wrap(build.createItalic),
    [MarkName.Strike]: wrap(build.createStrikethrough),
    [MarkName.Subscript]: wrap(build.createSubscript),
    [MarkName.Superscript]: wrap(build.createSuperscript),
    [MarkName.Underline]: wrap(build.createUnderline),
    [MarkName.MSpoiler]: wrap(build.createSpoiler),
    [MarkName.Code]: (_, text) => build.createInlineCode(text),
    [MarkName.TextStyle]: (inner, _, { attrs }) => applyTextStyle(inner, attrs),
    [MarkName.Link]: own.link,
  }
  const applyMark = (inner: E, text: string, mark: Mark) => marks[mark.type as MarkName]?.(inner, text, mark) ?? inner
  const convertText = (text: string, given: Mark[] = []) =>
    given.reduce((inner, mark) => applyMark(inner, text, mark), build.createText(text))
  /** Applies the marks of an emoji or a mention, so that a spoiler hides it like text. */
  const markElement = (element: E, given: Mark[] = []) =>
    given.filter(({ type }) => !FOR_TEXT.has(type)).reduce((inner, mark) => applyMark(inner, '', mark), element)

  function convertJSONNode(node: JSONContent): E[] {
    const convert = nodes[node.type as NodeName]
    const result = convert ? convert(node) : node.text ? convertText(node.text, node.marks) : null
    return result ? ([result].flat() as E[]).map(element => (convert ? markElement(element, node.marks) : element)) : []
  }
  const convertJSONNodeContent = (content: JSONContent[] = []): E[] =>
    (own.linkTexts?.(content) ?? content).flatMap(node =>
      node.type === HARD_BREAK ? build.createText(' ') : convertJSONNode(node),
    )
  return {
    convertJSONNodeContent,
    convertJSONNode,
    convertDocument: (doc: JSONContent) => (doc.content ?? []).flatMap(convertJSONNode),
  }
}
