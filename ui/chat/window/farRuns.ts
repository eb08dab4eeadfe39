import { computed, type Ref, ref } from 'vue'
import { type ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { useWhenIdle } from '#ui/kit/base/useWhenIdle.ts'
import { injectChatWindowContext } from '../context.ts'
import type { MessagesByAuthor } from './bundleMessages.ts'
import { useFarPart } from './farPart.ts'

/** Estimated heights of a line and of the space around a run, in pixels. */
const [LINE, FRAME] = [27, 40]

/** Maximum number of messages in a run that is rendered or left out as a whole. */
const LONG_RUN = 50
export const isLongRun = ({ messages }: Pick<MessagesByAuthor, 'messages'>) => messages.length > LONG_RUN

/**
 * Returns a function that tells whether messages must always be rendered, because the user is editing one of them or
 * the route links to one.
 */
function useNeededMessages() {
  const [chat, context] = [useChatStore(), injectChatWindowContext()]
  return (messages: readonly ChatMessageBase[]) => {
    const ids = [context?.focusedMessage.value, chat.editingMessage].filter(id => id != null)
    return ids.length > 0 && messages.some(message => message instanceof Message && ids.includes(message.id))
  }
}
/**
 * Returns a function that tells whether a run must always be rendered, because of one of its messages or the composer.
 */
export function useNeededRun() {
  const isNeeded = useNeededMessages()
  return ({ isLast, messages }: MessagesByAuthor) => Boolean(isLast) || isNeeded(messages)
}

type Part = Readonly<Ref<HTMLElement | null>>

/** In a long chat, renders a run only near the viewport. Long runs are always rendered, but not all of their slices. */
export function useFarRun(el: Part, run: () => MessagesByAuthor) {
  const isNeeded = useNeededRun()
  return useFarMessages(el, () => run().messages, { isNeeded: () => isLongRun(run()) || isNeeded(run()), frame: FRAME })
}
/** Renders a slice only near the viewport, unless `staysWithRun` is true. */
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

/**
 * Returns whether messages can be rendered yet. When a chat opens, the visible ones come first, and the others when the
 * browser is idle.
 */
function useTurn(messages: readonly ChatMessageBase[]): Readonly<Ref<boolean>> {
  const drawing = injectChatWindowContext()?.drawing
  if (!drawing || drawing.isLong.value || drawing.isSeenFirst(messages)) return ref(true)
  return useWhenIdle('text')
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
