import { type Command, Extension } from '@tiptap/core'
import { NodeSelection, Plugin, TextSelection } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { NodeName } from '../model/names.ts'

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    typeBelowPictures: {
      /** Starts a paragraph below a selected picture, which the next input would otherwise replace. */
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

/** Code of a key that an input method handles. On macOS, only this code tells it from other keys. */
const COMPOSING = 229

/** Puts typed or pasted content below a selected picture or unsupported element, instead of replacing it. */
export const typeBelowPictures = Extension.create({
  name: 'typeBelowPictures',
  /** Runs before extensions that read the text around the caret. */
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
           * A character that is composed of several keys needs a line to start in, so the paragraph is created at the
           * first key.
           */
          handleKeyDown: (view, { key, keyCode }) => (key === 'Dead' || keyCode === COMPOSING) && makeRoom(view),
          handleKeyPress: makeRoom,
          handlePaste: (view, _event, slice) => slice.size > 0 && makeRoom(view),
        },
      }),
    ]
  },
})
