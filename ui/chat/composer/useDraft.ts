import { computed, watch } from 'vue'
import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useDraftStore } from '#client/stores/draft.ts'

/**
 * Provides a chat's draft of a new message. It belongs to the profile that is active now, even if another one is active
 * when the composer closes.
 */
export function useDraft({ identifier }: ChatHandler) {
  const store = useDraftStore()
  const writer = useAccountStore().activeAccountId
  const draft = computed(() => store.getDraft(identifier, writer))
  let known = draft.value
  return {
    draft,
    /** Saves the draft; null deletes it. `onNewDraft` only reports changes by other `useDraft` calls. */
    setDraft(element: P.Display.Element | null) {
      known = element
      store.setDraft(identifier, element, writer)
    },
    /** Calls `show` when another composer or another window changes the draft. */
    onNewDraft(show: (element: P.Display.Element | null) => void) {
      watch(draft, element => {
        if (element !== known) show(element)
        known = element
      })
    },
  }
}
