import { type ComputedRef, computed, type Ref } from 'vue'
import type * as P from '#protocol'
import { isEditorEmpty } from '#ui/editor/model/document.ts'
import type { DisplayEditorHandle } from '#ui/editor/useDisplayEditor.ts'

export interface Composer {
  isBlank: ComputedRef<boolean>
  /** Whether the text is blank or a picture is still uploading. */
  sendDisabled: ComputedRef<boolean>
  /** Returns the text to save as a draft; null if it's blank. */
  content(): P.Display.Element | null
  /** Sends the text, unless sending is disabled. Called by the send button and the Enter key. */
  submit(): void
}

/** Provides the logic shared by the composers of wide and narrow windows and the in-place message editor. */
export function useComposer(
  editor: Readonly<Ref<DisplayEditorHandle | null | undefined>>,
  send: (element: P.Display.Element) => void,
): Composer {
  // Functions as well as computed values: computed values update some frames after a keystroke, which is too late for
  // saving and sending.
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
