import type { Editor } from '@tiptap/core'
import { createSharedComposable, useEventListener } from '@vueuse/core'
import { computed, type Ref, ref, watch } from 'vue'
import { useChatStore } from '#client/stores/chat.ts'
import { focusText } from '#ui/editor/commands/focusText.ts'
import { useAwaitedRoute } from '#ui/kit/navigation/useAwaitedRoute.ts'

/**
 * True while it isn't settled where typed letters go: during a click or on the way to a page, which may lead to another
 * chat, and while several keys make up a letter.
 */
export const useIsUnsettled = createSharedComposable(() => {
  const awaited = useAwaitedRoute()
  const [isPressed, isComposing] = [ref(false), ref(false)]
  const capture = { capture: true }
  useEventListener(window, 'pointerdown', () => (isPressed.value = true), capture)
  // The click follows.
  const release = () => setTimeout(() => (isPressed.value = false))
  // A menu takes the end of the press that has opened it.
  useEventListener(window, ['pointerup', 'pointercancel', 'contextmenu'], release, capture)
  useEventListener(window, 'compositionstart', () => (isComposing.value = true), capture)
  // Last of all: the field has its text by then.
  useEventListener(window, 'compositionend', () => (isComposing.value = false))
  return computed(() => awaited.value !== null || isPressed.value || isComposing.value)
})

/** Writes into a new message what was typed before its composer had the focus: at the caret, or behind the draft. */
export function useTypedAhead(editor: Readonly<Ref<Editor | null>>, isOpen: () => boolean = () => true) {
  const [chat, isUnsettled] = [useChatStore(), useIsUnsettled()]
  watch(editor, made => made?.commands.setTextSelection(made.state.doc.content.size), { flush: 'post' })
  watch(
    [() => chat.messageBuffer, editor, isOpen, isUnsettled],
    ([text]) => {
      if (!text || !editor.value || !isOpen() || isUnsettled.value) return
      editor.value.chain().goBelowPicture().insertContent({ type: 'text', text }).run()
      chat.messageBuffer = ''
      focusText(editor.value)
    },
    { flush: 'post' },
  )
}
