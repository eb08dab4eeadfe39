import { type Command, commands, Extension } from '@tiptap/core'
import { joinBackward, joinForward, joinTextblockForward } from '@tiptap/pm/commands'
import type { Node } from '@tiptap/pm/model'
import { type Command as Join, EditorState, NodeSelection, Plugin, Selection } from '@tiptap/pm/state'
import { ReplaceStep } from '@tiptap/pm/transform'
import { NodeName } from '../model/names.ts'
import { joinToggleList } from './toggleLists.ts'

/** Returns the text of a document without line breaks. Emojis and other nodes without text count as one character. */
const contentOf = (doc: Node) => doc.textBetween(0, doc.content.size, '', '\uFFFC').replaceAll('\n', '')

/** Runs a join only if no content gets lost: code can't hold emojis, and other blocks can't hold line breaks. */
const joinWithoutLoss =
  (join: Join): Command =>
  ({ tr: { doc, selection }, state, dispatch }) => {
    let isLossless = false
    join(EditorState.create({ doc, selection }), tried => (isLossless = contentOf(tried.doc) === contentOf(doc)))
    return isLossless && join(state, dispatch)
  }

/**
 * Moves the selection of a whole container block into its text, since the next letter would replace the block. Pictures
 * stay selected.
 */
const enterSelected = () =>
  new Plugin({
    appendTransaction(_, { selection: before }, { doc, selection, tr }) {
      if (!(selection instanceof NodeSelection) || selection.node.isAtom) return null
      const isAbove = selection.from < before.from
      return tr.setSelection(Selection.near(doc.resolve(isAbove ? selection.to : selection.from), isAbove ? -1 : 1))
    },
  })

const LISTS = new Set<string>([NodeName.BulletList, NodeName.OrderedList, NodeName.ListItem])

/**
 * Leaves an empty line when all lines of a list are deleted or cut: an item within another list, a paragraph elsewhere.
 * Otherwise, the next letter would join the neighboring text.
 */
const keepLine = () =>
  new Plugin({
    appendTransaction([deletion], { doc, selection }, { schema, tr }) {
      // Skip deletions by the grip's menu, which removes the whole list. They don't scroll to the selection.
      if (selection.empty || !deletion?.scrolledIntoView || deletion.getMeta('history$')) return null
      const [step, ...others] = deletion.steps
      if (!(step instanceof ReplaceStep) || step.slice.size || others.length) return null
      const { nodeAfter: deleted, parent } = doc.resolve(step.from)
      if (!deleted || !LISTS.has(deleted.type.name) || step.from + deleted.nodeSize !== step.to) return null
      const kind = LISTS.has(parent.type.name) ? deleted.type : schema.nodes[NodeName.Paragraph]!
      tr.insert(step.from, kind.createAndFill()!)
      return tr.setSelection(Selection.near(tr.doc.resolve(step.from + 1)))
    },
  })

/** Handles Backspace and Delete at the edge of a block, by overriding the commands that Tiptap tries in turn. */
export const blockJoining = Extension.create({
  name: 'blockJoining',
  addCommands: () => ({
    joinBackward: () => joinWithoutLoss(joinBackward),
    joinForward: () => joinWithoutLoss(joinForward),
    selectNodeBackward: () => props => joinToggleList(props) || commands.selectNodeBackward()(props),
    selectNodeForward: () => props =>
      joinWithoutLoss(joinTextblockForward)(props) || commands.selectNodeForward()(props),
  }),
  addProseMirrorPlugins: () => [enterSelected(), keepLine()],
})
