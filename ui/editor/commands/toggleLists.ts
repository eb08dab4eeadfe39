import type { Command, Editor, KeyboardShortcutCommand } from '@tiptap/core'
import type { ResolvedPos } from '@tiptap/pm/model'
import { Plugin, Selection, TextSelection } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { NodeName } from '../model/names.ts'
import { details, detailsSummary } from '../schema/extensions.ts'
import { isRestrictedByList, liftOutOfLists } from './blocks.ts'

/**
 * Returns the position itself if it is visible, or else the end of the summary of the closed toggle list that hides it.
 */
function visiblePosition(view: EditorView, $pos: ResolvedPos) {
  for (let depth = 1; depth <= $pos.depth; depth++) {
    if ($pos.node(depth).type.name !== NodeName.DetailsContent) continue
    const start = $pos.before(depth)
    if ((view.nodeDOM(start) as HTMLElement | null)?.hidden) return start - 1
  }
  return $pos.pos
}

/** Joins the line right below a toggle list with the last visible line in the list. */
export const joinToggleList: Command = ({ tr, view, dispatch }) => {
  const { $from, empty } = tr.selection
  const $start = empty && $from.depth && !$from.parentOffset ? tr.doc.resolve($from.before()) : null
  const last = $start?.nodeBefore?.type.name === NodeName.Details && Selection.findFrom($start, -1, true)
  if (!last) return false
  if (!dispatch) return true
  const [line, end] = [$from.parent.content, visiblePosition(view, last.$from)]
  const { parent } = tr.doc.resolve(end)
  if (parent.canReplace(parent.childCount, parent.childCount, line))
    tr.delete($start!.pos, $from.after()).insert(end, line)
  tr.setSelection(TextSelection.create(tr.doc, end))
  return true
}

/** Unwraps a toggle list, and removes the empty line that an empty summary would leave. */
const unwrapToggleList: Command = ({ commands, tr }) => {
  if (!commands.unsetDetails()) return false
  const { $from } = tr.selection
  if (!$from.parent.childCount && tr.doc.nodeAt($from.after())?.isTextblock) tr.delete($from.before(), $from.after())
  return true
}

const toggleDetails: KeyboardShortcutCommand = ({ editor: { commands } }) =>
  commands.command(unwrapToggleList) || commands.setDetails() || true

/** Unwraps a toggle list if its summary is empty. Tiptap handles other summaries. */
const leaveEmptySummary: KeyboardShortcutCommand = ({ editor: { commands, state } }) => {
  const { $from, empty } = state.selection
  const { type, childCount } = $from.parent
  return empty && type.name === NodeName.DetailsSummary && !childCount && commands.command(unwrapToggleList)
}

/** Moves the caret out of hidden content. */
const keepCaretVisible = (editor: Editor) =>
  new Plugin({
    appendTransaction(transactions, _, { selection, doc, tr }) {
      if (!selection.empty || !transactions.some(({ selectionSet }) => selectionSet)) return null
      const position = visiblePosition(editor.view, selection.$from)
      return position === selection.from ? null : tr.setSelection(TextSelection.create(doc, position))
    },
  })

/**
 * A toggle list that moves the caret into its content when it is opened, and to the end of its summary when it is
 * closed.
 */
export const toggleList = details.extend({
  addCommands() {
    const { setDetails, ...others } = this.parent!()
    return {
      ...others,
      setDetails:
        () =>
        ({ chain, dispatch, tr }) =>
          // An item of a list can be wrapped, since it is taken out of the list first.
          (!dispatch && isRestrictedByList(tr.selection)) ||
          chain().command(liftOutOfLists).command(setDetails!()).run(),
    }
  },
  addProseMirrorPlugins() {
    return [keepCaretVisible(this.editor)]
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
        editor.commands.setTextSelection(visiblePosition(editor.view, Selection.findFrom($end, -1, true)!.$from))
      })
      return list
    }
  },
})

export const toggleSummary = detailsSummary.extend({
  addKeyboardShortcuts: () => ({ Backspace: leaveEmptySummary, 'Mod-d': toggleDetails, 'Mod-D': toggleDetails }),
})
