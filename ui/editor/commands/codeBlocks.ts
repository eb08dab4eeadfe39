import { type Command, Extension } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { NodeName } from '../model/names.ts'

const isCode = (node: Node | null | undefined) => node?.type.name === NodeName.CodeBlock

/** Of the selected blocks, codes that follow each other become one. */
const joinCode: Command = ({ tr }) => {
  const { $from, $to } = tr.selection
  const range = $from.blockRange($to)
  if (!range) return true
  for (let index = range.endIndex - 1; index > range.startIndex; index--) {
    if (!isCode(range.parent.child(index)) || !isCode(range.parent.child(index - 1))) continue
    const border = $from.posAtIndex(index, range.depth)
    tr.insertText('\n', border - 1).join(border + 1)
  }
  return true
}

/** What was a line of code becomes a paragraph. */
const splitAtBreaks: Command = ({ tr }) => {
  const { from, to } = tr.selection
  const breaks: number[] = []
  const [start, end] = [tr.doc.resolve(from).start(), tr.doc.resolve(to).end()]
  tr.doc.nodesBetween(start, end, ({ type }, pos) => void (type.name === 'hardBreak' && breaks.unshift(pos)))
  for (const pos of breaks) tr.delete(pos, pos + 1).split(pos)
  return true
}

/** Turns several lines into one block of code, and back. Comes after the toolkit's own command of this name. */
export const codeBlocks = Extension.create({
  name: 'codeBlocks',
  addCommands: () => ({
    toggleCodeBlock:
      attributes =>
      ({ chain }) =>
        chain()
          .toggleNode(NodeName.CodeBlock, NodeName.Paragraph, attributes)
          .command(joinCode)
          .command(splitAtBreaks)
          .run(),
  }),
})
