import { toRaw } from 'vue'
import * as P from '#protocol'
import { type Correction, useCorrections } from '#client/chat/corrections.ts'
import type { ChatHandler } from '#client/chat/handler.ts'
import type { Message } from '#client/model/chat/message.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { DisplayContentConverter as convert } from '#ui/editor/convert/displayContentConverter.ts'
import { openDocument } from '#ui/editor/convert/openDocument.ts'
import { trimDoc } from '#ui/editor/model/document.ts'

/** As the editor would save a text in which nothing was changed. */
const asSaved = (text: P.Display.Element) => convert.toTorvelFromJSONContent(trimDoc(openDocument(text)!))

/** What was changed in stored messages, and not saved. It stays with the profile that is active now. */
export function useEditDrafts(handler: ChatHandler) {
  const corrections = useCorrections(handler.identifier)
  /** As their editing began. */
  const begun = new Map<number, Correction>()
  const currentText = (message: Message) => toRaw(message).element.root
  /** After a refused save, it is what the message said before that. */
  const originalOf = ({ id }: Message) => (corrections.get(id) ?? begun.get(id))?.original
  const forget = ({ id }: Message) => corrections.set(id, null)

  /** Whether it says something that its writer has neither seen nor written. */
  function hasNews(message: Message, written: P.Display.Element) {
    const current = asSaved(currentText(message))
    const known = [written, originalOf(message), begun.get(message.id)?.text]
    return !known.some(text => text && P.TorvelRuntime.same(asSaved(text), current))
  }
  return {
    /** What to go on with. What others change meanwhile is not followed: it would replace what is being written. */
    textOf(message: Message) {
      const current = currentText(message)
      const correction = corrections.get(message.id) ?? { text: current, original: current }
      begun.set(message.id, correction)
      return correction.text
    },
    /** Keeps a text for the next editing, unless it is blank or as it was. */
    keep(message: Message, text: P.Display.Element | null) {
      const original = originalOf(message)
      if (!text || !original) return
      if (P.TorvelRuntime.same(text, asSaved(original))) forget(message)
      else corrections.set(message.id, { text, original })
    },
    /** Whether the text replaces the message. One that was changed meanwhile is replaced at the second time. */
    save(message: Message, text: P.Display.Element) {
      if (hasNews(message, text)) {
        corrections.set(message.id, { text, original: currentText(message) })
        useAlertStore().addNotificationAlert(
          'Message Changed',
          'This message was changed while you were editing it. Save again to replace it with your text.',
        )
        return false
      }
      forget(message)
      handler.editMessage(message.torvelId, text)
      return true
    },
    forget,
    /** The messages with kept changes that were deleted meanwhile. */
    deletedMessages: () =>
      corrections
        .messageIds()
        .map(id => handler.getMessage(id))
        .filter(message => message?.state.isInactive) as Message[],
  }
}
