import { toRaw } from 'vue'
import * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import { editedMessageOf, editIdentifier } from '#client/model/chat/context.ts'
import type { Message } from '#client/model/chat/message.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useDraftStore } from '#client/stores/draft.ts'
import { DisplayContentConverter as convert } from '#ui/editor/convert/displayContentConverter.ts'
import { openDocument } from '#ui/editor/convert/openDocument.ts'
import { trimDoc } from '#ui/editor/model/document.ts'

/** As the editor would save a text in which nothing was changed. */
const asSaved = (text: P.Display.Element) => convert.toTorvelFromJSONContent(trimDoc(openDocument(text)!))

/** What was changed in stored messages, and not saved. It stays with the profile that is active now. */
export function useEditDrafts(handler: ChatHandler) {
  const store = useDraftStore()
  const writer = useAccountStore().activeAccountId
  const originals = new Map<number, P.Display.Element>()
  const keyOf = ({ id }: Message) => editIdentifier(handler.identifier, id)
  const forget = (message: Message) => store.setDraft(keyOf(message), null, writer)
  return {
    /** What to go on with. What others change meanwhile is not followed: it would replace what is being written. */
    textOf(message: Message) {
      const { root } = toRaw(message).element
      originals.set(message.id, root)
      return store.getDraft<P.Display.Element>(keyOf(message), writer) ?? root
    },
    /** Keeps a text for the next editing, unless it is blank or as it was. */
    keep(message: Message, text: P.Display.Element | null) {
      const original = originals.get(message.id)
      if (!text || !original) return
      if (P.TorvelRuntime.same(text, asSaved(original))) forget(message)
      else store.setDraft(keyOf(message), text, writer)
    },
    forget,
    /** Of those that were deleted meanwhile. */
    deletedMessages: () =>
      store
        .getKeys(writer)
        .map(key => handler.getMessage(editedMessageOf(handler.identifier, key) ?? -1))
        .filter(message => message !== null && !message.state.isActive) as Message[],
  }
}
