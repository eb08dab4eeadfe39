import type { Editor } from '@tiptap/core'
import { createSharedComposable, useEventListener } from '@vueuse/core'
import { computed, type Ref, ref, watch } from 'vue'
import { useChatStore } from '#client/stores/chat.ts'
import { focusText } from '#ui/editor/commands/focusText.ts'
import { usePendingRoute } from '#ui/kit/navigation/usePendingRoute.ts'

/**
 * Whether the target of typed text is still undecided: during a click or navigation, which may open another chat, and
 * while several keys make up a character.
 */
export const useIsTypingTargetPending = createSharedComposable(() => {
  const pendingRoute = usePendingRoute()
  const [isPressed, isComposing] = [ref(false), ref(false)]
  const capture = { capture: true }
  useEventListener(window, 'pointerdown', () => (isPressed.value = true), capture)
  // Delayed, since the click event follows.
  const release = () => setTimeout(() => (isPressed.value = false))
  // A press that opens a context menu may not fire `pointerup`.
  useEventListener(window, ['pointerup', 'pointercancel', 'contextmenu'], release, capture)
  useEventListener(window, 'compositionstart', () => (isComposing.value = true), capture)
  // Not in the capture phase, so that the field has its text by then.
  useEventListener(window, 'compositionend', () => (isComposing.value = false))
  return computed(() => pendingRoute.value !== null || isPressed.value || isComposing.value)
})

/** Inserts text that was typed before the composer had the focus, at the caret or after the draft. */
export function useBufferedTyping(editor: Readonly<Ref<Editor | null>>, isOpen: () => boolean = () => true) {
  const [chat, isTargetPending] = [useChatStore(), useIsTypingTargetPending()]
  watch(editor, made => made?.commands.setTextSelection(made.state.doc.content.size), { flush: 'post' })
  watch(
    [() => chat.messageBuffer, editor, isOpen, isTargetPending],
    ([text]) => {
      if (!text || !editor.value || !isOpen() || isTargetPending.value) return
      editor.value.chain().goBelowPicture().insertContent({ type: 'text', text }).run()
      chat.messageBuffer = ''
      focusText(editor.value)
    },
    { flush: 'post' },
  )
}
