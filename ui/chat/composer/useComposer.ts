import { type ComputedRef, computed, type Ref } from 'vue'
import type * as P from '#protocol'
import { isEditorEmpty } from '#ui/editor/model/document.ts'
import type { DisplayEditorHandle } from '#ui/editor/useDisplayEditor.ts'

export interface Composer {
  isBlank: ComputedRef<boolean>
  /** Nothing is written, or a picture is still on its way up. */
  sendDisabled: ComputedRef<boolean>
  /** The text to go on with later; null while it is blank. */
  content(): P.Display.Element | null
  /** Sends the text, for the button and for Enter alike; does nothing while sending is disabled. */
  submit(): void
}

/** What the wide, the narrow and the in-place editor have in common. */
export function useComposer(
  editor: Readonly<Ref<DisplayEditorHandle | null | undefined>>,
  send: (element: P.Display.Element) => void,
): Composer {
  // Functions, and not only computed values: these hear of a letter some frames late, and what acts must know.
  const isBlank = () => isEditorEmpty(editor.value?.editor)
  const isSendDisabled = () => isBlank() || editor.value!.waitingOnUploads
  return {
    isBlank: computed(isBlank),
    sendDisabled: computed(isSendDisabled),
    content: () => (isBlank() ? null : editor.value!.saveDraft()),
    submit() {
      if (!isSendDisabled()) send(editor.value!.save())
    },
  }
}
