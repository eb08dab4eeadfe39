import type { JSONContent } from '@tiptap/core'
import { createLinkResolver, findAddresses, stripInvisible } from '../links.ts'
import { MarkName, NodeName } from '../model/names.ts'

const markOf = ({ marks }: JSONContent, name: MarkName) => marks?.find(({ type }) => type === name)
const hrefOf = (node: JSONContent): string | undefined => markOf(node, MarkName.Link)?.attrs?.href

/** Returns a text with a link as its innermost mark, so that all other marks are kept around it. */
const withLink = (node: JSONContent, href: string): JSONContent => ({
  ...node,
  marks: [{ type: MarkName.Link, attrs: { href } }, ...(node.marks ?? []).filter(({ type }) => type !== MarkName.Link)],
})
const textOf = (nodes: JSONContent[]) => nodes.map(({ text }) => text).join('')

/** Whether a node is part of a link, or invisible text, which doesn't separate two links for the reader. */
const isLinked = (node: JSONContent) => Boolean(hrefOf(node) || (node.text && !stripInvisible(node.text)))

/** Whether two adjacent nodes belong to the same link, or to two links without a space between their texts. */
const looksLikeOneLink = (a: JSONContent, b: JSONContent) =>
  isLinked(a) && isLinked(b) && (hrefOf(a) === hrefOf(b) || !(/\s$/.test(a.text!) || /^\s/.test(b.text!)))

/** Points a link to the site that its text names, if that isn't the site of its own address. */
function correctLink(parts: JSONContent[]) {
  const resolveTarget = createLinkResolver(textOf(parts))
  return parts.map(part => {
    const href = hrefOf(part)
    const target = href && resolveTarget(href)
    return target && target !== href ? withLink(part, target) : part
  })
}

function correctLine(line: JSONContent[]) {
  const corrected: JSONContent[] = []
  for (let from = 0, to = 0; from < line.length; from = to) {
    do to++
    while (to < line.length && looksLikeOneLink(line[to - 1]!, line[to]!))
    const parts = line.slice(from, to)
    corrected.push(...(parts.some(hrefOf) ? correctLink(parts) : parts))
  }
  return corrected
}

/** Corrects misleading links in a whole document, which another user may have sent. */
export const correctMisleadingLinks = (node: JSONContent): JSONContent =>
  node.content ? { ...node, content: correctLine(node.content).map(correctMisleadingLinks) } : node

/** Links a line that consists only of a web address, whatever its format. In other lines, corrects misleading links. */
export function linkTexts(line: JSONContent[]) {
  const isPlain = line.every(
    node => node.type === NodeName.Text && !markOf(node, MarkName.Code) && !markOf(node, MarkName.Link),
  )
  const text = isPlain ? textOf(line) : ''
  return text && findAddresses(text)[0]?.value === text ? line.map(node => withLink(node, text)) : correctLine(line)
}
