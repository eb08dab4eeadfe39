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
import { liftOutOfLists } from './blocks.ts'

/**
 * Whether the text is only the start of a code block, such as "```js", which Enter completes instead of sending it.
 * "~~~" doesn't count, since users also send it as text.
 */
export const isCodeFence = ({ childCount, firstChild }: Node) =>
  childCount === 1 && firstChild!.type.name === NodeName.Paragraph && /^```[a-z]*$/.test(firstChild!.textContent)

const isCode = (node: Node | null | undefined) => node?.type.name === NodeName.CodeBlock

/** Joins adjacent code blocks in the selection. */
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

/** Replaces emojis and mentions in the selected blocks with text, since code can hold nothing else. */
const convertToText: Command = ({ tr, state: { schema } }) => {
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

/** Turns each line of the selected code into a paragraph. */
const splitCode: Command = ({ tr, state }) => {
  const { $from, $to } = tr.selection
  const [start, end] = [$from.start(), $to.end()]
  const breaks: number[] = []
  tr.doc.nodesBetween(start, end, ({ text }, pos) => {
    for (const { index } of text?.matchAll(/\n/g) ?? []) breaks.unshift(pos + index)
  })
  for (const pos of breaks) tr.delete(pos, pos + 1).split(pos)
  // Each line break took one position. The boundary between two blocks takes two.
  tr.setBlockType(start, end + breaks.length, state.schema.nodes[NodeName.Paragraph]!)
  return true
}

/**
 * Whether a selection starts at the beginning of a code block with several lines, which would become one line if it
 * were joined with another block.
 */
const startsLongCode = (selection: Selection | null) =>
  selection !== null &&
  !selection.$from.parentOffset &&
  isCode(selection.$from.parent) &&
  selection.$from.parent.textContent.includes('\n')

/** Splits selected code into paragraphs before a conversion, since Tiptap would turn its line breaks into spaces. */
const splitSelectedCode: Command = props => {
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

/** Ignores Tab if the selection extends beyond a code block, since Tiptap would turn the other blocks into code. */
const ignoreBeyondCode: KeyboardShortcutCommand = ({ editor }) => {
  const { $from, $to } = editor.state.selection
  return isCode($from.parent) && !$from.sameParent($to)
}

/**
 * Converts several lines to one code block and back. Must come after Tiptap's extensions, whose commands it overrides.
 */
export const codeBlocks = Extension.create({
  name: 'codeBlocks',
  addCommands: () => ({
    clearNodes: () => after(splitSelectedCode, after(liftOutOfLists, stock.clearNodes())),
    setNode: (type, attributes) =>
      after(type === NodeName.CodeBlock ? convertToText : splitSelectedCode, stock.setNode(type, attributes)),
    toggleCodeBlock:
      attributes =>
      ({ chain, commands, state }) =>
        isNodeActive(state, NodeName.CodeBlock)
          ? commands.command(splitCode)
          : chain().setNode(NodeName.CodeBlock, attributes).command(joinCode).run(),
  }),
  /**
   * Replaces Tiptap's rule, which drops content that code can't hold. A word after the backticks is a language if a
   * line break follows, and code if a space follows.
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
    Tab: ignoreBeyondCode,
    'Shift-Tab': ignoreBeyondCode,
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
