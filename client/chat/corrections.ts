import type * as P from '#protocol'
import { editedMessageOf, editIdentifier, originalIdentifier } from '../model/chat/context.ts'
import { useAccountStore } from '../stores/account.ts'
import { useDraftStore } from '../stores/draft.ts'
import type { AnyId } from '../util/ids.ts'

/** Another text for a stored message, not saved yet. */
export interface Correction {
  text: P.Display.Element
  /** What the message said when its writer saw it last. */
  original: P.Display.Element
}

/** The corrections that were begun in a chat, kept as drafts. They stay with the profile that is active now. */
export function useCorrections(chatIdentifier: string) {
  const drafts = useDraftStore()
  const writer = useAccountStore().activeAccountId
  const draftOf = (key: string) => drafts.getDraft(key, writer)
  return {
    get(messageId: AnyId): Correction | null {
      const text = draftOf(editIdentifier(chatIdentifier, messageId))
      // Older versions kept no original.
      return text && { text, original: draftOf(originalIdentifier(chatIdentifier, messageId)) ?? text }
    },
    /** Null forgets it. */
    set(messageId: AnyId, correction: Correction | null) {
      // Whoever hears of the text finds the original, too.
      drafts.setDraft(originalIdentifier(chatIdentifier, messageId), correction?.original ?? null, writer)
      drafts.setDraft(editIdentifier(chatIdentifier, messageId), correction?.text ?? null, writer)
    },
    messageIds: () =>
      drafts
        .getKeys(writer)
        .map(key => editedMessageOf(chatIdentifier, key))
        .filter(id => id !== null),
  }
}
