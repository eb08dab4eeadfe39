import { computed, type Ref, ref } from 'vue'
import { type ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { useSpareTime } from '#ui/kit/base/spareTime.ts'
import { injectChatWindowContext } from '../context.ts'
import type { MessagesByAuthor } from './bundleMessages.ts'
import { useFarPart } from './farPart.ts'

/** Of a line and of what surrounds a run, in pixels. */
const [LINE, FRAME] = [27, 40]

/** Of a run with more messages, not all is drawn, or left out, together. */
const LONG_RUN = 50
export const isLongRun = ({ messages }: Pick<MessagesByAuthor, 'messages'>) => messages.length > LONG_RUN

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
  return useFarMessages(el, () => run().messages, { isNeeded: () => isLongRun(run()) || isNeeded(run()), frame: FRAME })
}
/** `staysWithRun`: it is never left out alone. */
export function useFarSlice(el: Part, slice: () => { messages: ChatMessageBase[]; staysWithRun: boolean }) {
  const isNeeded = useNeededMessages()
  const messages = () => slice().messages
  const far = useFarMessages(el, messages, { isNeeded: () => slice().staysWithRun || isNeeded(messages()) })
  const isItsTurn = useTurn(messages())
  const isDrawn = computed(() => far.isDrawn.value && (isItsTurn.value || far.isSelected.value || isNeeded(messages())))
  const style = computed(() =>
    far.isDrawn.value && !isDrawn.value ? { height: `${messages().length * LINE}px` } : far.style.value,
  )
  return { isDrawn, style }
}

/** As a chat opens, what is in sight comes first, and the rest between the frames that follow. */
function useTurn(messages: readonly ChatMessageBase[]): Readonly<Ref<boolean>> {
  const drawing = injectChatWindowContext()?.drawing
  if (!drawing || drawing.isLong.value || drawing.isSeenFirst(messages)) return ref(true)
  return useSpareTime('text')
}

function useFarMessages(
  el: Part,
  messages: () => readonly ChatMessageBase[],
  { isNeeded, frame = 0 }: { isNeeded(): boolean; frame?: number },
) {
  const drawing = injectChatWindowContext()?.drawing
  const isAlwaysDrawn = () => !drawing?.isLong.value || isNeeded()
  const { length } = messages()
  const height = frame + length * LINE
  const startsFar = isAlwaysDrawn() || drawing?.hasTimeFor(length) ? null : height
  return useFarPart(el, { isNeeded: isAlwaysDrawn, startsFar })
}
