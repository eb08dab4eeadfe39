import { onMounted, watch } from 'vue'
import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import type { Message } from '#client/model/chat/message.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { joinTexts } from './newMessage.ts'
import { useDraft } from './useDraft.ts'
import { useEditDrafts } from './useEditDrafts.ts'

/** Moves unsaved edits of deleted messages to the end of the new message. `written` returns the new message's text. */
export function useEditsOfDeletedMessages(handler: ChatHandler, written: () => P.Display.Element | null) {
  const { setDraft } = useDraft(handler)
  const { deletedMessages, discard, textOf } = useEditDrafts(handler)
  function move(messages: Message[]) {
    if (!messages.length) return
    setDraft(joinTexts(written(), ...messages.map(textOf)))
    messages.forEach(discard)
    useAlertStore().addNotificationAlert(
      'Message Deleted',
      'The message you were editing was deleted. Your changed text is now in the field for new messages.',
    )
  }
  onMounted(() => watch(deletedMessages, move, { immediate: true, flush: 'post' }))
}
