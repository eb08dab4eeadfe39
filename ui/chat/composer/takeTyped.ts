import type { Editor, FocusPosition } from '@tiptap/core'
import { useChatStore } from '#client/stores/chat.ts'

/** Writes what was typed before the composer had the focus. */
export function takeTyped(editor: Editor | null, at?: FocusPosition) {
  const chat = useChatStore()
  const text = chat.messageBuffer
  if (!text || !editor) return
  editor.chain().focus(at).goBelowPicture().insertContent({ type: 'text', text }).run()
  // The command waits for the next frame, and a blank that is typed until then would be lost.
  editor.view.focus()
  chat.messageBuffer = ''
}
