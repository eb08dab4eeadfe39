import { computed, watch } from 'vue'
import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useDraftStore } from '#client/stores/draft.ts'

/** The new message that was begun in a chat. It stays with the profile that is active now, whoever is when the composer goes. */
export function useDraft({ identifier }: ChatHandler) {
  const store = useDraftStore()
  const writer = useAccountStore().activeAccountId
  const draft = computed(() => store.getDraft(identifier, writer))
  let known = draft.value
  return {
    draft,
    /** Null deletes the draft. `onNewDraft` hears only of what another `useDraft` sets. */
    setDraft(element: P.Display.Element | null) {
      known = element
      store.setDraft(identifier, element, writer)
    },
    /** Hears of every text that comes from somewhere else: another composer, or another window. */
    onNewDraft(show: (element: P.Display.Element | null) => void) {
      watch(draft, element => {
        if (element !== known) show(element)
        known = element
      })
    },
  }
}
