import { type Command, Extension } from '@tiptap/core'
import { NodeSelection, Plugin, TextSelection } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { NodeName } from '../model/names.ts'

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    belowPictures: {
      /** Begins a paragraph below a selected picture, whose place the next thing written would take. */
      goBelowPicture(): ReturnType
    }
  }
}

const goBelowPicture: Command = ({ tr, dispatch }) => {
  const { selection } = tr
  if (!(selection instanceof NodeSelection) || !selection.node.isBlock || !selection.node.isAtom) return true
  if (!dispatch) return true
  tr.insert(selection.to, tr.doc.type.schema.nodes[NodeName.Paragraph]!.create())
  tr.setSelection(TextSelection.create(tr.doc, selection.to + 1))
  return true
}

const COMPOSING_KEYS = new Set(['Dead', 'Process', 'Unidentified'])

/** What is typed or pasted while a picture, or a part that can't be edited, is selected goes below it. */
export const belowPictures = Extension.create({
  name: 'belowPictures',
  /** Before what looks at the text around the caret. */
  priority: 1000,
  addCommands: () => ({ goBelowPicture: () => goBelowPicture }),
  addProseMirrorPlugins() {
    const { editor } = this
    const makeRoom = ({ state }: EditorView) => {
      if (state.selection instanceof NodeSelection) editor.commands.goBelowPicture()
      return false
    }
    return [
      new Plugin({
        props: {
          /**
           * A letter that several keys make up needs a line to begin in, so room is made at the first of these keys.
           */
          handleKeyDown: (view, { key }) => COMPOSING_KEYS.has(key) && makeRoom(view),
          handleKeyPress: makeRoom,
          handlePaste: (view, _event, slice) => slice.size > 0 && makeRoom(view),
        },
      }),
    ]
  },
})
