import type { TiptapEditorHTMLElement } from '@tiptap/core'
import { promiseTimeout } from '@vueuse/core'
import { type ShallowRef, shallowRef, watch } from 'vue'
import { useChatStore } from '#client/stores/chat.ts'
import { useDraftStore } from '#client/stores/draft.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { isEditorEmpty } from '#ui/editor/model/document.ts'
import type { DisplayEditorHandle } from '#ui/editor/useDisplayEditor.ts'
import { COMPOSERS } from './focus.ts'

/** Where the user was when the window changed its width. */
export interface WritersPlace {
  /** Whether the user is at something that is there in the new width, too. */
  isElsewhere(): boolean
  /** Where the caret was in the text of the composer that goes. */
  caret?: { from: number; to: number }
}

/** What may go with a composer: its pickers are dialogs, too. */
const PARTS = `${COMPOSERS}, .message-field, [role=dialog]`

/**
 * Wide and narrow windows have composers of their own. Whoever writes while the width changes goes on in the other one,
 * and whoever is elsewhere stays there. The place is known while the composers change; each reads it as it is set up.
 */
export function useWritersPlace(): Readonly<ShallowRef<WritersPlace | null>> {
  const [chat, layout] = [useChatStore(), useAppLayoutStore()]
  const place = shallowRef<WritersPlace | null>(null)
  async function remember() {
    // The next composer comes before this one goes.
    useDraftStore().keepAll()
    const focused = document.activeElement
    const composer = focused?.closest(COMPOSERS)
    const editor = composer?.querySelector<TiptapEditorHTMLElement>('.ProseMirror')?.editor
    const isNowhere = !focused || focused === document.body
    const isPart = Boolean(focused?.closest(PARTS))
    place.value = {
      isElsewhere: () => !isNowhere && (!isPart || focused.isConnected),
      caret: editor?.state.selection,
    }
    // In a narrow window, the composer is closed until somebody writes.
    if (composer?.matches('.message-composer') && !isEditorEmpty(editor)) chat.composingMessage = true
    await promiseTimeout(0)
    place.value = null
  }
  // Remembered before anything is drawn anew.
  watch(() => layout.isMobile, remember, { flush: 'sync' })
  return place
}

/** Gives the focus to a composer that has come, unless the window's width changed while the user was elsewhere. */
export function beginWriting(display: DisplayEditorHandle | null | undefined, place?: WritersPlace | null) {
  if (place?.isElsewhere()) return
  if (place?.caret) display?.editor?.commands.setTextSelection(place.caret)
  display?.focus(place?.caret ? null : 'end')
}
