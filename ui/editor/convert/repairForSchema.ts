import type { JSONContent } from '@tiptap/core'
import { JSONContentBuilder as build } from '../model/jsonContentBuilder.ts'
import { MarkName, NodeName } from '../model/names.ts'

type Mark = NonNullable<JSONContent['marks']>[number]
/** Creates a block from the content of one line. */
type Line = (content: JSONContent[]) => JSONContent

const INLINE = new Set<string | undefined>([
  NodeName.Text,
  NodeName.CustomEmoji,
  NodeName.StandardEmoji,
  NodeName.Mention,
  NodeName.TaggedGroup,
])
const isInline = ({ type }: JSONContent) => INLINE.has(type)
const isParagraph = (node?: JSONContent) => node?.type === NodeName.Paragraph
const paragraph: Line = content => build.createParagraph(content.length ? content : undefined)
const filled = (blocks: JSONContent[], line = paragraph) => (blocks.length ? blocks : [line([])])

/**
 * Merges marks of the same type, of which the inner one's attributes win. Inline code keeps only a spoiler as a second
 * mark.
 */
function mergeMarks(marks: Mark[]) {
  const repaired = new Map<string, Mark>()
  for (const mark of marks) {
    const attrs = { ...mark.attrs, ...repaired.get(mark.type)?.attrs }
    repaired.set(mark.type, Object.keys(attrs).length ? { type: mark.type, attrs } : { type: mark.type })
  }
  const all = [...repaired.values()]
  return repaired.has(MarkName.Code)
    ? all.filter(({ type }) => type === MarkName.Code || type === MarkName.MSpoiler)
    : all
}

function repairInline(node: JSONContent, outer: Mark[]): JSONContent[] {
  if (node.type === NodeName.Text && !node.text) return []
  const { marks = [], ...bare } = node
  const repaired = mergeMarks([...marks, ...outer])
  return [repaired.length ? { ...bare, marks: repaired } : bare]
}

/**
 * Returns only blocks: wraps inline content between blocks in a block of its own, and moves marks from blocks to their
 * text.
 */
function repairContent(content: JSONContent[] = [], line = paragraph, marks: Mark[] = []) {
  const blocks: JSONContent[] = []
  let open: JSONContent[] = []
  const endLine = () => {
    if (open.length) blocks.push(line(open))
    open = []
  }
  for (const node of content) {
    if (isInline(node)) open.push(...repairInline(node, marks))
    else {
      endLine()
      blocks.push(...repairBlock(node, line, [...(node.marks ?? []), ...marks]))
    }
  }
  endLine()
  return blocks
}

/** Returns list items that start with a paragraph. Any other block in the list is added to the item before it. */
function repairItems(items: JSONContent[] = [], marks: Mark[]) {
  const repaired: JSONContent[][] = []
  for (const item of items) {
    const blocks = filled(repairContent([item], paragraph, marks))
    if (isParagraph(blocks[0])) repaired.push(blocks)
    else if (repaired.length) repaired.at(-1)!.push(...blocks)
    else repaired.push([paragraph([]), ...blocks])
  }
  return (repaired.length ? repaired : [[paragraph([])]]).map(blocks => build.createListItem(blocks))
}

/** Reduces the summary of a toggle list to one line, and moves the rest of it to the top of the content. */
function repairDetails([summary, body]: JSONContent[] = [], marks: Mark[]) {
  const blocks = repairContent(summary?.content, paragraph, marks)
  const first = isParagraph(blocks[0]) ? blocks.shift() : undefined
  return build.createDetails(first?.content, filled([...blocks, ...repairContent(body?.content, paragraph, marks)]))
}

function repairBlock(node: JSONContent, line: Line, marks: Mark[]): JSONContent[] {
  const { marks: _, ...bare } = node
  switch (node.type) {
    case NodeName.Paragraph:
      return filled(repairContent(node.content, line, marks), line)
    case NodeName.Heading: {
      const heading: Line = content => ({ ...bare, content })
      return filled(repairContent(node.content, heading, marks), heading)
    }
    case NodeName.BlockQuote:
      return [{ ...bare, content: filled(repairContent(node.content, line, marks)) }]
    case NodeName.BulletList:
    case NodeName.OrderedList:
      return [{ ...bare, content: repairItems(node.content, marks) }]
    case NodeName.ListItem:
      return repairContent(node.content, line, marks)
    case NodeName.Details:
      return [repairDetails(node.content, marks)]
    default:
      return [bare]
  }
}

/**
 * Makes any converted document valid for the editor's schema. The editor would open an invalid document blank, and the
 * next save would erase the text.
 */
export const repairForSchema = (doc: JSONContent): JSONContent => ({
  ...doc,
  content: filled(repairContent(doc.content)),
})
