import type * as P from '#protocol'
import { editDraftKey, editedMessageOf, originalTextKey } from '../model/chat/context.ts'
import { useAccountStore } from '../stores/account.ts'
import { useDraftStore } from '../stores/draft.ts'
import type { AnyId } from '../util/ids.ts'

/** Unsaved edit of a stored message. */
export interface UnsavedEdit {
  text: P.Display.Element
  /** Text of the message when its author last saw it. */
  original: P.Display.Element
}

/** Stores the unsaved edits in a chat as drafts of the profile that is active at the time of the call. */
export function useUnsavedEdits(chatIdentifier: string) {
  const drafts = useDraftStore()
  const writer = useAccountStore().activeAccountId
  const draftOf = (key: string) => drafts.getDraft(key, writer)
  return {
    get(messageId: AnyId): UnsavedEdit | null {
      const text = draftOf(editDraftKey(chatIdentifier, messageId))
      // Older versions didn't store the original.
      return text && { text, original: draftOf(originalTextKey(chatIdentifier, messageId)) ?? text }
    },
    /** Stores an edit; null deletes it. */
    set(messageId: AnyId, unsavedEdit: UnsavedEdit | null) {
      // Store the original first, so that it is there when watchers of the text run.
      drafts.setDraft(originalTextKey(chatIdentifier, messageId), unsavedEdit?.original ?? null, writer)
      drafts.setDraft(editDraftKey(chatIdentifier, messageId), unsavedEdit?.text ?? null, writer)
    },
    messageIds: () =>
      drafts
        .getKeys(writer)
        .map(key => editedMessageOf(chatIdentifier, key))
        .filter(id => id !== null),
  }
}
