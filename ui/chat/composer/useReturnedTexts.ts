import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useBusEvent } from '#ui/kit/base/eventBus.ts'
import { joinTexts } from './newMessage.ts'
import { useDraft } from './useDraft.ts'

/** Takes back a message that could not be sent, below the new one, of which `written` tells the text. */
export function useReturnedTexts(handler: ChatHandler, written: () => P.Display.Element | null) {
  const { setDraft } = useDraft(handler)
  useBusEvent('MESSAGE_COMPOSER_TAKE_BACK', text => setDraft(joinTexts(written(), text)))
}
