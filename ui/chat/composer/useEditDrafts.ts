import { toRaw } from 'vue'
import * as P from '#protocol'
import { type UnsavedEdit, useUnsavedEdits } from '#client/chat/unsavedEdits.ts'
import type { ChatHandler } from '#client/chat/handler.ts'
import type { Message } from '#client/model/chat/message.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { DisplayContentConverter as convert } from '#ui/editor/convert/displayContentConverter.ts'
import { openDocument } from '#ui/editor/convert/openDocument.ts'
import { trimDoc } from '#ui/editor/model/document.ts'

/** Returns a text as the editor would save it without any changes, so that texts can be compared. */
const asSaved = (text: P.Display.Element) => convert.toTorvelFromJSONContent(trimDoc(openDocument(text)!))

/** Manages unsaved edits of stored messages. They belong to the profile that is active when this is called. */
export function useEditDrafts(handler: ChatHandler) {
  const unsavedEdits = useUnsavedEdits(handler.identifier)
  /** Text and original at the start of editing, keyed by message ID. */
  const initialEdits = new Map<number, UnsavedEdit>()
  const currentText = (message: Message) => toRaw(message).element.root
  /**
   * Returns the text that the user's changes are based on. If the server refused a save, that's the text before the
   * save.
   */
  const originalOf = ({ id }: Message) => (unsavedEdits.get(id) ?? initialEdits.get(id))?.original
  const discard = ({ id }: Message) => unsavedEdits.set(id, null)

  /** Whether the message now has a text that the user has neither seen nor written. */
  function hasUnseenChanges(message: Message, written: P.Display.Element) {
    const current = asSaved(currentText(message))
    const known = [written, originalOf(message), initialEdits.get(message.id)?.text]
    return !known.some(text => text && P.TorvelRuntime.same(asSaved(text), current))
  }
  return {
    /** Returns the text to edit. It isn't reactive, since changes by others would replace what the user is typing. */
    textOf(message: Message) {
      const current = currentText(message)
      const edit = unsavedEdits.get(message.id) ?? { text: current, original: current }
      initialEdits.set(message.id, edit)
      return edit.text
    },
    /** Saves a text for the next time the message is edited, unless it's blank or unchanged. */
    saveDraft(message: Message, text: P.Display.Element | null) {
      const original = originalOf(message)
      if (!text || !original) return
      if (P.TorvelRuntime.same(text, asSaved(original))) discard(message)
      else unsavedEdits.set(message.id, { text, original })
    },
    /**
     * Replaces the message with the text. Returns false, with a warning to the user, if somebody else has changed the
     * message meanwhile; saving again replaces it.
     */
    save(message: Message, text: P.Display.Element) {
      if (hasUnseenChanges(message, text)) {
        unsavedEdits.set(message.id, { text, original: currentText(message) })
        useAlertStore().addNotificationAlert(
          'Message Changed',
          'This message was changed while you were editing it. Save again to replace it with your text.',
        )
        return false
      }
      discard(message)
      handler.editMessage(message.torvelId, text)
      return true
    },
    discard,
    /** Returns deleted messages that have unsaved edits. */
    deletedMessages: () =>
      unsavedEdits
        .messageIds()
        .map(id => handler.getMessage(id))
        .filter(message => message?.state.isInactive) as Message[],
  }
}
