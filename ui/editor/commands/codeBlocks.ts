import {
  type Command,
  commands as stock,
  Extension,
  InputRule,
  isNodeActive,
  type KeyboardShortcutCommand,
} from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { Selection } from '@tiptap/pm/state'
import { NodeName } from '../model/names.ts'
import { leaveLists } from './blocks.ts'

/** Whether Enter begins code, and nothing else is written yet. "~~~" is also a long tone, and is sent. */
export const isBeginningCode = ({ childCount, firstChild }: Node) =>
  childCount === 1 && firstChild!.type.name === NodeName.Paragraph && /^```[a-z]*$/.test(firstChild!.textContent)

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

/** Code holds nothing but text: emojis and mentions are written out. */
const writeOut: Command = ({ tr, state: { schema } }) => {
  const { $from, $to } = tr.selection
  const found: [Node, number][] = []
  tr.doc.nodesBetween($from.start(), $to.end(), (node, pos) => {
    if (node.isInline && !node.isText) found.unshift([node, pos])
    return node.type.name !== NodeName.DetailsSummary
  })
  for (const [node, pos] of found) {
    const text = node.type.spec.toText?.({ node })
    tr.replaceWith(pos, pos + 1, text ? schema.text(text) : [])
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

/**
 * Whether a selection begins at code of several lines, which would become one line if it were joined with another text.
 */
const startsLongCode = (selection: Selection | null) =>
  selection !== null &&
  !selection.$from.parentOffset &&
  isCode(selection.$from.parent) &&
  selection.$from.parent.textContent.includes('\n')

/** Other blocks know no line ends: the toolkit would make blanks of them. */
const leaveCode: Command = props => {
  const { from, to } = props.tr.selection
  let isNeeded = false
  props.tr.doc.nodesBetween(from, to, node => void (isNeeded ||= isCode(node)))
  return !isNeeded || splitCode(props)
}

const after =
  (first: Command, command: Command): Command =>
  props => {
    if (props.dispatch) first(props)
    return command(props)
  }

/** Indenting is for code alone. The toolkit would make code of whatever is selected with it. */
const staysInCode: KeyboardShortcutCommand = ({ editor }) => {
  const { $from, $to } = editor.state.selection
  return isCode($from.parent) && !$from.sameParent($to)
}

/** Turns several lines into one block of code, and back. Comes after the toolkit's own commands of these names. */
export const codeBlocks = Extension.create({
  name: 'codeBlocks',
  addCommands: () => ({
    clearNodes: () => after(leaveCode, after(leaveLists, stock.clearNodes())),
    setNode: (type, attributes) =>
      after(type === NodeName.CodeBlock ? writeOut : leaveCode, stock.setNode(type, attributes)),
    toggleCodeBlock:
      attributes =>
      ({ chain, commands, state }) =>
        isNodeActive(state, NodeName.CodeBlock)
          ? commands.command(splitCode)
          : chain().setNode(NodeName.CodeBlock, attributes).command(joinCode).run(),
  }),
  /**
   * In place of the toolkit's own rule, which drops what code can't hold. A word behind the signs is a language at the
   * end of its line, and code before a blank.
   */
  addInputRules: () => [
    new InputRule({
      find: /^(?:```|~~~)([a-z]*)(\s)$/,
      handler({ can, chain, range, match: [, word, end] }) {
        if (!can().setNode(NodeName.CodeBlock)) return null
        const code = word && end !== '\n' ? `${word} ` : ''
        chain()
          .deleteRange(range)
          .setNode(NodeName.CodeBlock)
          .command(({ tr }) => Boolean(tr.insertText(code)))
          .run()
      },
    }),
  ],
  addKeyboardShortcuts: () => ({
    Tab: staysInCode,
    'Shift-Tab': staysInCode,
    Backspace: ({ editor: { commands, state } }) =>
      state.selection.empty && startsLongCode(state.selection) && commands.command(splitCode),
    Delete({ editor: { commands, state } }) {
      const { $from, empty } = state.selection
      if (!empty || !$from.depth || isCode($from.parent) || $from.pos < $from.end()) return false
      const next = Selection.findFrom(state.doc.resolve($from.after()), 1)
      return startsLongCode(next) && commands.setTextSelection(next!.from)
    },
  }),
})
