import type { Ref } from 'vue'
import { type ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { injectChatWindowContext } from '../context.ts'
import { type MessagesByAuthor, SLICE_SIZE } from './bundleMessages.ts'
import { useFarPart } from './nearness.ts'

/** Of a line and of what surrounds a run, in pixels. */
const [LINE, FRAME] = [27, 40]

/** Whether the user is editing one of some messages, or was led to it: it is always there. */
function useNeededMessages() {
  const [chat, context] = [useChatStore(), injectChatWindowContext()]
  return (messages: readonly ChatMessageBase[]) => {
    const ids = [context?.focusedMessage.value, chat.editingMessage].filter(id => id != null)
    return ids.length > 0 && messages.some(message => message instanceof Message && ids.includes(message.id))
  }
}
/** The same for a run, and for the one in which the user writes. */
export function useNeededRun() {
  const isNeeded = useNeededMessages()
  return ({ isLast, messages }: MessagesByAuthor) => Boolean(isLast) || isNeeded(messages)
}

type Part = Readonly<Ref<HTMLElement | null>>

/** In a long chat, a run that is far outside the window draws nothing. Of a long one, that holds for its slices. */
export function useFarRun(el: Part, run: () => MessagesByAuthor) {
  const isNeeded = useNeededRun()
  const isLong = () => run().messages.length > SLICE_SIZE
  return useFarMessages(el, () => run().messages, { isNeeded: () => isLong() || isNeeded(run()), frame: FRAME })
}
export function useFarSlice(el: Part, slice: () => { messages: ChatMessageBase[]; isOnly: boolean }) {
  const isNeeded = useNeededMessages()
  return useFarMessages(el, () => slice().messages, { isNeeded: () => slice().isOnly || isNeeded(slice().messages) })
}

function useFarMessages(
  el: Part,
  messages: () => readonly ChatMessageBase[],
  { isNeeded, frame = 0 }: { isNeeded(): boolean; frame?: number },
) {
  const nearness = injectChatWindowContext()?.nearness
  const isAlwaysDrawn = () => !nearness?.isLong.value || isNeeded()
  const { length } = messages()
  const height = frame + length * LINE
  const startsFar = isAlwaysDrawn() || nearness?.hasTimeFor(length) ? null : height
  return useFarPart(el, { isNeeded: isAlwaysDrawn, startsFar })
}
