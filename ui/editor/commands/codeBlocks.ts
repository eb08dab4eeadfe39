import { type Command, Extension, isNodeActive } from '@tiptap/core'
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

/** Each line of the selected code becomes a paragraph. */
const splitCode: Command = ({ tr, state }) => {
  const { $from, $to } = tr.selection
  const [start, end] = [$from.start(), $to.end()]
  const breaks: number[] = []
  tr.doc.nodesBetween(start, end, ({ text }, pos) => {
    for (const { index } of text?.matchAll(/\n/g) ?? []) breaks.unshift(pos + index)
  })
  for (const pos of breaks) tr.delete(pos, pos + 1).split(pos)
  // Each break had one place and now has two, between the blocks.
  tr.setBlockType(start, end + breaks.length, state.schema.nodes[NodeName.Paragraph]!)
  return true
}

/** Turns several lines into one block of code, and back. Comes after the toolkit's own command of this name. */
export const codeBlocks = Extension.create({
  name: 'codeBlocks',
  addCommands: () => ({
    toggleCodeBlock:
      attributes =>
      ({ chain, commands, state }) =>
        isNodeActive(state, NodeName.CodeBlock)
          ? commands.command(splitCode)
          : chain().setNode(NodeName.CodeBlock, attributes).command(joinCode).run(),
  }),
})
