import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useBusEvent } from '#ui/kit/base/eventBus.ts'
import { joinTexts } from './newMessage.ts'
import { useDraft } from './useDraft.ts'

/** Moves a message that couldn't be sent to the end of the new message. `written` returns the new message's text. */
export function useFailedMessageRecovery(handler: ChatHandler, written: () => P.Display.Element | null) {
  const { setDraft } = useDraft(handler)
  useBusEvent('MESSAGE_COMPOSER_TAKE_BACK', text => setDraft(joinTexts(written(), text)))
}
