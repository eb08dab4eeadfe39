import type { Ref } from 'vue'
import { Message } from '#client/model/chat/message.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { injectChatWindowContext } from '../context.ts'
import type { MessagesByAuthor } from './bundleMessages.ts'
import { useFarPart } from './nearness.ts'

/** As long as a chat shows no more than this, only whole days are left out. */
const SHORT_CHAT = 200
/** Of a line and of what surrounds a run, in pixels. */
const [LINE, FRAME] = [27, 40]

/** Whether the user is writing in a run, or was led to it: it is always there. */
export function useNeededRun() {
  const [chat, context] = [useChatStore(), injectChatWindowContext()]
  return ({ isLast, messages }: MessagesByAuthor) => {
    const ids = [context?.focusedMessage.value, chat.editingMessage].filter(id => id != null)
    const isNeeded = (message: unknown) => message instanceof Message && ids.includes(message.id)
    return Boolean(isLast) || (ids.length > 0 && messages.some(isNeeded))
  }
}

/** In a long chat, a run that is far outside the window draws nothing. */
export function useFarRun(el: Readonly<Ref<HTMLElement | null>>, run: () => MessagesByAuthor) {
  const context = injectChatWindowContext()
  const isNeededRun = useNeededRun()
  const isNeeded = () => !context || context.messages.value.length <= SHORT_CHAT || isNeededRun(run())
  const { length } = run().messages
  const startsFar = isNeeded() || context?.nearness.hasTimeFor(length) ? null : FRAME + length * LINE
  return useFarPart(el, { isNeeded, startsFar })
}
