import { type Command, commands, Extension } from '@tiptap/core'
import { joinBackward, joinForward, joinTextblockForward } from '@tiptap/pm/commands'
import type { Node } from '@tiptap/pm/model'
import { type Command as Join, EditorState, NodeSelection, Plugin, Selection } from '@tiptap/pm/state'
import { ReplaceStep } from '@tiptap/pm/transform'
import { NodeName } from '../model/names.ts'
import { joinToggleList } from './toggleLists.ts'

/** All that a text holds but its line ends. */
const contentOf = (doc: Node) => doc.textBetween(0, doc.content.size, '', '\uFFFC').replaceAll('\n', '')

/** Only where nothing gets lost: code takes no emojis, and other texts no line ends. */
const joinWhole =
  (join: Join): Command =>
  ({ tr: { doc, selection }, state, dispatch }) => {
    let isWhole = false
    join(EditorState.create({ doc, selection }), tried => (isWhole = contentOf(tried.doc) === contentOf(doc)))
    return isWhole && join(state, dispatch)
  }

/** A picture is selected as a whole. What holds texts gets the caret, since the next letter would replace all of them. */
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
 * Whoever deletes or cuts all lines of a list has an empty one left, which is an item only within another list: the next
 * letter would join the text beside it.
 */
const keepLine = () =>
  new Plugin({
    appendTransaction([deletion], { doc, selection }, { schema, tr }) {
      // The grip's menu, which doesn't scroll there, takes the whole list away.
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

/** What Backspace and Delete do at the edge of a block. The toolkit tries these commands in turn. */
export const blockEdges = Extension.create({
  name: 'blockEdges',
  addCommands: () => ({
    joinBackward: () => joinWhole(joinBackward),
    joinForward: () => joinWhole(joinForward),
    selectNodeBackward: () => props => joinToggleList(props) || commands.selectNodeBackward()(props),
    selectNodeForward: () => props => joinWhole(joinTextblockForward)(props) || commands.selectNodeForward()(props),
  }),
  addProseMirrorPlugins: () => [enterSelected(), keepLine()],
})
