import type { JSONContent } from '@tiptap/core'
import { isAddress, isDisguised } from '../links.ts'
import { MarkName, NodeName } from '../model/names.ts'

export const markOf = ({ marks }: JSONContent, name: MarkName) => marks?.find(({ type }) => type === name)
const hrefOf = (node: JSONContent) => markOf(node, MarkName.Link)?.attrs?.href

/** The link is the innermost mark: all others stay around it. */
export const withLink = (node: JSONContent, href: string): JSONContent => ({
  ...node,
  marks: [{ type: MarkName.Link, attrs: { href } }, ...(node.marks ?? []).filter(({ type }) => type !== MarkName.Link)],
})
const textOf = (nodes: JSONContent[]) => nodes.map(({ text }) => text).join('')

/** A link whose text names another place leads to where it says. */
function unmask(line: JSONContent[]) {
  const unmasked: JSONContent[] = []
  for (let from = 0, to = 0; from < line.length; from = to) {
    const link = markOf(line[from]!, MarkName.Link)
    do to++
    while (to < line.length && link && markOf(line[to]!, MarkName.Link) && hrefOf(line[to]!) === link.attrs?.href)
    const nodes = line.slice(from, to)
    const text = textOf(nodes)
    unmasked.push(...(link && isDisguised(text, link.attrs?.href) ? nodes.map(node => withLink(node, text)) : nodes))
  }
  return unmasked
}

/** A line that is nothing but a web address becomes a link, whatever its format. */
export function linkTexts(line: JSONContent[]) {
  const isPlain = line.every(
    node => node.type === NodeName.Text && !markOf(node, MarkName.Code) && !markOf(node, MarkName.Link),
  )
  const text = isPlain ? textOf(line) : ''
  return isAddress(text) ? line.map(node => withLink(node, text)) : unmask(line)
}
