import type { TiptapEditorHTMLElement } from '@tiptap/core'
import { promiseTimeout } from '@vueuse/core'
import { type ShallowRef, shallowRef, watch } from 'vue'
import { useChatStore } from '#client/stores/chat.ts'
import { useDraftStore } from '#client/stores/draft.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { isEditorEmpty } from '#ui/editor/model/document.ts'
import type { DisplayEditorHandle } from '#ui/editor/useDisplayEditor.ts'
import { COMPOSER_SELECTOR } from './focus.ts'

/** Focus and caret at the moment when the layout switches between wide and narrow windows. */
export interface FocusSnapshot {
  /** Whether the focus is on an element that still exists in the new layout. */
  isElsewhere(): boolean
  /** Selection in the composer that is about to be removed. */
  caret?: { from: number; to: number }
}

/** Selector for elements that may be removed with a composer. Its pickers are dialogs. */
const COMPOSER_PARTS_SELECTOR = `${COMPOSER_SELECTOR}, .message-field, [role=dialog]`

/**
 * Keeps the focus and the caret when the layout switches between wide and narrow windows, which have different
 * composers. The value is only set during the switch; the new composer reads it in its setup.
 */
export function useFocusTransfer(): Readonly<ShallowRef<FocusSnapshot | null>> {
  const [chat, layout] = [useChatStore(), useAppLayoutStore()]
  const snapshot = shallowRef<FocusSnapshot | null>(null)
  async function takeSnapshot() {
    // Save the drafts now, since the next composer is created before this one is removed.
    useDraftStore().requestSave()
    const focused = document.activeElement
    const composer = focused?.closest(COMPOSER_SELECTOR)
    const editor = composer?.querySelector<TiptapEditorHTMLElement>('.ProseMirror')?.editor
    const isNowhere = !focused || focused === document.body
    const isPart = Boolean(focused?.closest(COMPOSER_PARTS_SELECTOR))
    snapshot.value = {
      isElsewhere: () => !isNowhere && (!isPart || focused.isConnected),
      caret: editor?.state.selection,
    }
    // In narrow windows, the composer is closed by default, so open it for the text being written.
    if (composer?.matches('.message-composer') && !isEditorEmpty(editor)) chat.composingMessage = true
    await promiseTimeout(0)
    snapshot.value = null
  }
  // Runs synchronously, before the new layout is rendered.
  watch(() => layout.isMobile, takeSnapshot, { flush: 'sync' })
  return snapshot
}

/** Focuses a new composer, unless the layout has changed while the focus was elsewhere. */
export function focusComposer(display: DisplayEditorHandle | null | undefined, snapshot?: FocusSnapshot | null) {
  if (snapshot?.isElsewhere()) return
  if (snapshot?.caret) display?.editor?.commands.setTextSelection(snapshot.caret)
  display?.focus(snapshot?.caret ? null : 'end')
}
