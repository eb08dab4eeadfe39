import type { Editor, FocusPosition } from '@tiptap/core'

/** The toolkit's command alone waits for the next frame, and what is typed until then would be lost. */
export function focusText(editor: Editor, position?: FocusPosition) {
  editor.commands.focus(position)
  editor.view.focus()
}
