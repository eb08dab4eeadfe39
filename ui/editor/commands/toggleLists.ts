import type { Command, Editor, KeyboardShortcutCommand } from '@tiptap/core'
import type { ResolvedPos } from '@tiptap/pm/model'
import { Plugin, Selection, TextSelection } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { NodeName } from '../model/names.ts'
import { details, detailsSummary } from '../schema/extensions.ts'
import { isHeldByList, leaveLists } from './blocks.ts'

/** Where a place is seen: for what a closed toggle list hides, the end of its summary. */
function shownPlace(view: EditorView, $pos: ResolvedPos) {
  for (let depth = 1; depth <= $pos.depth; depth++) {
    if ($pos.node(depth).type.name !== NodeName.DetailsContent) continue
    const start = $pos.before(depth)
    if ((view.nodeDOM(start) as HTMLElement | null)?.hidden) return start - 1
  }
  return $pos.pos
}

/** A line right below a toggle list goes on in the last one that is seen there. */
export const joinToggleList: Command = ({ tr, view, dispatch }) => {
  const { $from, empty } = tr.selection
  const $start = empty && $from.depth && !$from.parentOffset ? tr.doc.resolve($from.before()) : null
  const last = $start?.nodeBefore?.type.name === NodeName.Details && Selection.findFrom($start, -1, true)
  if (!last) return false
  if (!dispatch) return true
  const [line, end] = [$from.parent.content, shownPlace(view, last.$from)]
  const { parent } = tr.doc.resolve(end)
  if (parent.canReplace(parent.childCount, parent.childCount, line))
    tr.delete($start!.pos, $from.after()).insert(end, line)
  tr.setSelection(TextSelection.create(tr.doc, end))
  return true
}

/** Taken apart by a key, a toggle list leaves no empty line where it had no summary. */
const takeApart: Command = ({ commands, tr }) => {
  if (!commands.unsetDetails()) return false
  const { $from } = tr.selection
  if (!$from.parent.childCount && tr.doc.nodeAt($from.after())?.isTextblock) tr.delete($from.before(), $from.after())
  return true
}

const toggleDetails: KeyboardShortcutCommand = ({ editor: { commands } }) =>
  commands.command(takeApart) || commands.setDetails() || true

/** With a summary, the toolkit does the same. */
const leaveEmptySummary: KeyboardShortcutCommand = ({ editor: { commands, state } }) => {
  const { $from, empty } = state.selection
  const { type, childCount } = $from.parent
  return empty && type.name === NodeName.DetailsSummary && !childCount && commands.command(takeApart)
}

/** Leads the caret out of what is hidden. */
const shownCaret = (editor: Editor) =>
  new Plugin({
    appendTransaction(transactions, _, { selection, doc, tr }) {
      if (!selection.empty || !transactions.some(({ selectionSet }) => selectionSet)) return null
      const place = shownPlace(editor.view, selection.$from)
      return place === selection.from ? null : tr.setSelection(TextSelection.create(doc, place))
    },
  })

/** A list that is opened has the caret in what it shows, and a closed one at the end of its summary. */
export const toggleList = details.extend({
  addCommands() {
    const { setDetails, ...others } = this.parent!()
    return {
      ...others,
      setDetails:
        () =>
        ({ chain, dispatch, tr }) =>
          // What leaves its list can be wrapped.
          (!dispatch && isHeldByList(tr.selection)) || chain().command(leaveLists).command(setDetails!()).run(),
    }
  },
  addProseMirrorPlugins() {
    return [shownCaret(this.editor)]
  },
  addNodeView() {
    const create = this.parent!()!
    return props => {
      const list = create(props) as { dom: HTMLElement }
      list.dom.querySelector('button')!.addEventListener('click', () => {
        const { editor } = props
        const start = props.getPos()
        const node = start === undefined ? null : editor.state.doc.nodeAt(start)
        if (!node) return
        const $end = editor.state.doc.resolve(start! + node.nodeSize - 1)
        editor.commands.setTextSelection(shownPlace(editor.view, Selection.findFrom($end, -1, true)!.$from))
      })
      return list
    }
  },
})

export const toggleSummary = detailsSummary.extend({
  addKeyboardShortcuts: () => ({ Backspace: leaveEmptySummary, 'Mod-d': toggleDetails, 'Mod-D': toggleDetails }),
})
