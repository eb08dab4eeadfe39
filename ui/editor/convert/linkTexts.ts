import type { JSONContent } from '@tiptap/core'
import { findAddresses, targetsBehind, withoutUnseen } from '../links.ts'
import { MarkName, NodeName } from '../model/names.ts'

const markOf = ({ marks }: JSONContent, name: MarkName) => marks?.find(({ type }) => type === name)
const hrefOf = (node: JSONContent): string | undefined => markOf(node, MarkName.Link)?.attrs?.href

/** The link is the innermost mark: all others stay around it. */
const withLink = (node: JSONContent, href: string): JSONContent => ({
  ...node,
  marks: [{ type: MarkName.Link, attrs: { href } }, ...(node.marks ?? []).filter(({ type }) => type !== MarkName.Link)],
})
const textOf = (nodes: JSONContent[]) => nodes.map(({ text }) => text).join('')

/** Whether a part of a line is in a link, or is nothing that could part two of them. */
const isLinked = (node: JSONContent) => Boolean(hrefOf(node) || (node.text && !withoutUnseen(node.text)))

/** Whether neighbours are parts of one link, or of two whose texts meet within a word. */
const looksLikeOneLink = (a: JSONContent, b: JSONContent) =>
  isLinked(a) && isLinked(b) && (hrefOf(a) === hrefOf(b) || !(/\s$/.test(a.text!) || /^\s/.test(b.text!)))

/** A link whose text names another place leads to where it says. */
function unmaskLink(parts: JSONContent[]) {
  const targetOf = targetsBehind(textOf(parts))
  return parts.map(part => {
    const href = hrefOf(part)
    const target = href && targetOf(href)
    return target && target !== href ? withLink(part, target) : part
  })
}

function unmask(line: JSONContent[]) {
  const unmasked: JSONContent[] = []
  for (let from = 0, to = 0; from < line.length; from = to) {
    do to++
    while (to < line.length && looksLikeOneLink(line[to - 1]!, line[to]!))
    const parts = line.slice(from, to)
    unmasked.push(...(parts.some(hrefOf) ? unmaskLink(parts) : parts))
  }
  return unmasked
}

/** Does the same in a whole document, which somebody else may have sent. */
export const unmaskLinks = (node: JSONContent): JSONContent =>
  node.content ? { ...node, content: unmask(node.content).map(unmaskLinks) } : node

/** A line that is nothing but a web address becomes a link, whatever its format. */
export function linkTexts(line: JSONContent[]) {
  const isPlain = line.every(
    node => node.type === NodeName.Text && !markOf(node, MarkName.Code) && !markOf(node, MarkName.Link),
  )
  const text = isPlain ? textOf(line) : ''
  return text && findAddresses(text)[0]?.value === text ? line.map(node => withLink(node, text)) : unmask(line)
}
