import type { Editor, FocusPosition } from '@tiptap/core'

/**
 * Focuses the text at once. Tiptap's command alone waits for the next frame, and keys typed until then would be lost.
 */
export function focusText(editor: Editor, position?: FocusPosition) {
  editor.commands.focus(position)
  editor.view.focus()
}
