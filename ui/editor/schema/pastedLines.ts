import { Extension } from '@tiptap/core'
import { Fragment, type Node, Slice } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import { NodeName } from '../model/names.ts'

function splitAtBreaks(paragraph: Node) {
  const lines: Node[][] = [[]]
  paragraph.forEach(node => {
    if (node.type.name === 'hardBreak') lines.push([])
    else lines.at(-1)!.push(node)
  })
  return lines.map(line => paragraph.copy(Fragment.from(line)))
}
const split = (content: Fragment): Fragment =>
  Fragment.from(
    content.content.flatMap(node =>
      node.type.name === NodeName.Paragraph ? splitAtBreaks(node) : node.isLeaf ? node : node.copy(split(node.content)),
    ),
  )

/** There are no tables. Without this, the words of all cells would run together. */
const rowsToLines = (html: string) =>
  html.replace(/<(\/?)tr\b/gi, '<$1div').replace(/<\/?(?:table|thead|tbody|tfoot|t[dh])\b[^>]*>/gi, ' ')

/** What is sent knows no line break within a paragraph: a pasted one begins the next. */
export const pastedLines = Extension.create({
  name: 'pastedLines',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        transformPastedHTML: rowsToLines,
        transformPasted: ({ content, openStart, openEnd }) => new Slice(split(content), openStart, openEnd),
      },
    }),
  ],
})
