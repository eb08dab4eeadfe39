import { computed } from 'vue'
import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useDraftStore } from '#client/stores/draft.ts'

/** The new message that was begun in a chat. It stays with the profile that is active now, whoever is when the composer goes. */
export function useDraft({ identifier }: ChatHandler) {
  const store = useDraftStore()
  const writer = useAccountStore().activeAccountId
  return {
    draft: computed(() => store.getDraft<P.Display.Element>(identifier, writer)),
    /** Null deletes the draft. */
    setDraft: (element: P.Display.Element | null) => store.setDraft(identifier, element, writer),
  }
}
