import type { ChainedCommands, Command, Editor } from '@tiptap/core'
import { NodeRange, type ResolvedPos } from '@tiptap/pm/model'
import { liftListItem } from '@tiptap/pm/schema-list'
import { EditorState, Selection, TextSelection, type Transaction } from '@tiptap/pm/state'
import { logError } from '#client/util/errors.ts'
import { BlockIdentifier, NodeName } from '../model/names.ts'

/** Kinds that a block can be converted to. */
export const BLOCK_KINDS = [
  BlockIdentifier.HeadingOne,
  BlockIdentifier.HeadingTwo,
  BlockIdentifier.HeadingThree,
  BlockIdentifier.Text,
  BlockIdentifier.Blockquote,
  BlockIdentifier.BulletedList,
  BlockIdentifier.NumberedList,
  BlockIdentifier.CodeBlock,
  BlockIdentifier.Details,
] as const
type BlockKind = (typeof BLOCK_KINDS)[number]

const KIND_OF_NODE: Partial<Record<string, BlockKind>> = {
  [NodeName.BlockQuote]: BlockIdentifier.Blockquote,
  [NodeName.BulletList]: BlockIdentifier.BulletedList,
  [NodeName.CodeBlock]: BlockIdentifier.CodeBlock,
  [NodeName.Details]: BlockIdentifier.Details,
  [NodeName.OrderedList]: BlockIdentifier.NumberedList,
  [NodeName.Paragraph]: BlockIdentifier.Text,
}
const KIND_OF_LEVEL: Partial<Record<number, BlockKind>> = {
  1: BlockIdentifier.HeadingOne,
  2: BlockIdentifier.HeadingTwo,
  3: BlockIdentifier.HeadingThree,
}

/** Returns the kind of the selected block, or null for several blocks and for kinds that can't be chosen. */
export function blockKind(editor: Editor): BlockIdentifier | null {
  const { $from, $to } = editor.state.selection
  const index = $from.index(0)
  if ($to.indexAfter(0) !== index + 1) return null
  const { type, attrs } = editor.state.doc.child(index)
  return (type.name === NodeName.Heading ? KIND_OF_LEVEL[attrs.level] : KIND_OF_NODE[type.name]) ?? null
}

const CONVERSIONS: Record<BlockKind, (chain: ChainedCommands) => ChainedCommands> = {
  [BlockIdentifier.HeadingOne]: chain => chain.toggleHeading({ level: 1 }),
  [BlockIdentifier.HeadingTwo]: chain => chain.toggleHeading({ level: 2 }),
  [BlockIdentifier.HeadingThree]: chain => chain.toggleHeading({ level: 3 }),
  [BlockIdentifier.Text]: chain => chain.setNode(NodeName.Paragraph),
  [BlockIdentifier.Blockquote]: chain => chain.toggleBlockquote(),
  [BlockIdentifier.BulletedList]: chain => chain.toggleBulletList(),
  [BlockIdentifier.NumberedList]: chain => chain.toggleOrderedList(),
  [BlockIdentifier.CodeBlock]: chain => chain.toggleCodeBlock(),
  [BlockIdentifier.Details]: chain => chain.setDetails(),
}

/** Returns the depth of the innermost node with this name around a position, or 0 if there is none. */
function depthOf($pos: ResolvedPos, name: NodeName) {
  let depth = $pos.depth
  while (depth && $pos.node(depth).type.name !== name) depth--
  return depth
}

/** Lifts the block at a position out of the quote around it, and returns the new position. */
function liftOutOfQuote(tr: Transaction, pos: number) {
  const $pos = tr.doc.resolve(pos)
  const depth = depthOf($pos, NodeName.BlockQuote)
  if (!depth) return pos
  const edge = (index: number) => tr.doc.resolve($pos.posAtIndex(index, depth))
  const index = $pos.index(depth)
  tr.lift(new NodeRange(edge(index), edge(index + 1), depth), depth - 1)
  return tr.mapping.maps.at(-1)!.map(pos)
}

/** Selects the whole code block at the selection, so that every line of it is converted. */
const selectCode: Command = ({ tr }) => {
  const { $from } = tr.selection
  if ($from.parent.type.spec.code) tr.setSelection(TextSelection.create(tr.doc, $from.start(), $from.end()))
  return true
}

/**
 * Whether the selection is the first line of a list item, or whole items, where a list allows no other kind of block.
 */
export function isRestrictedByList({ $from, $to }: Selection) {
  const range = $from.blockRange($to)
  if (!range) return false
  const { parent, startIndex } = range
  return parent.type.name === NodeName.ListItem ? !startIndex : parent.firstChild?.type.name === NodeName.ListItem
}

/**
 * Lifts the selected items out of all their lists, together with nested lists. Each lift gets a new state, since
 * ProseMirror would take earlier steps of the same transaction for its own.
 */
export const liftOutOfLists: Command = ({ dispatch, state: { schema }, tr }) => {
  const lift = liftListItem(schema.nodes[NodeName.ListItem]!)
  const add = ({ steps }: Transaction) => {
    for (const step of steps) tr.step(step)
  }
  let isLifted = Boolean(dispatch)
  while (isLifted && isRestrictedByList(tr.selection))
    isLifted = lift(EditorState.create({ doc: tr.doc, selection: tr.selection }), add)
  return true
}

/** Kinds that wrap other blocks. */
const WRAPPERS: Partial<Record<BlockIdentifier, NodeName>> = {
  [BlockIdentifier.Blockquote]: NodeName.BlockQuote,
  [BlockIdentifier.Details]: NodeName.Details,
}

/**
 * Converts the block at a position to another kind, after taking it out of a toggle list or quote. Does nothing if it
 * is already inside the requested toggle list or quote.
 */
export function setBlockKind(editor: Editor, kind: BlockIdentifier, pos = editor.state.selection.from) {
  const spot = Selection.near(editor.state.doc.resolve(pos))
  const convert = CONVERSIONS[kind as BlockKind]
  const { $from } = spot
  const wrapper = WRAPPERS[kind]
  if (!convert || (wrapper && depthOf($from, wrapper))) return
  if (!(spot instanceof TextSelection)) {
    // A picture can't be converted, but it can be wrapped in a quote or a toggle list.
    if (wrapper) convert(editor.chain().focus().setNodeSelection(spot.from)).run()
    return
  }

  let at = $from.pos
  const chain = editor.chain().setTextSelection(at)
  const details = depthOf($from, NodeName.Details)
  if (details) {
    chain.unsetDetails()
    // The summary loses one node around it, and the content loses two.
    at -= $from.index(details) === 0 ? 1 : 2
  }
  chain
    .command(({ tr }) => {
      at = liftOutOfQuote(tr, at)
      return true
    })
    .command(({ commands }) => commands.focus(at))
  // A list item can't start with a toggle list or a quote.
  if (wrapper && $from.node(-1).type.name === NodeName.ListItem && !$from.index(-1)) chain.clearNodes()
  convert(chain.command(selectCode))
  if (kind !== BlockIdentifier.Details) chain.selectTextblockEnd()
  chain.run()
}

export const duplicateBlock = (editor: Editor, pos: number) => {
  const selection = Selection.near(editor.state.doc.resolve(pos))
  editor
    .chain()
    .command(({ tr }) => Boolean(tr.setSelection(selection)))
    .focus()
    .duplicateNode()
    .run()
}

/** Deletes the outermost block at a position. In a quote with several blocks, deletes only the one at the position. */
export function deleteBlock(editor: Editor, pos: number) {
  const $pos = editor.state.doc.resolve(pos)
  const outer = $pos.node(1)
  const depth = outer?.type.name === NodeName.BlockQuote && outer.childCount > 1 ? 2 : 1
  const start = $pos.before(depth)
  const block = editor.state.doc.nodeAt(start)
  if (block) editor.commands.deleteRange({ from: start, to: start + block.nodeSize })
  else logError('Cannot resolve node.')
}
