import { computed, type Ref, ref } from 'vue'
import { type ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { useWhenIdle } from '#ui/kit/base/useWhenIdle.ts'
import { injectChatWindowContext } from '../context.ts'
import type { MessagesByAuthor } from './bundleMessages.ts'
import { useVirtualizedPart } from './virtualizedPart.ts'

/** Estimated heights of a line and of the space around a run, in pixels. */
const [LINE_HEIGHT, RUN_SPACING] = [27, 40]

/** Maximum number of messages in a run that is rendered or left out as a whole. */
const LONG_RUN = 50
export const isLongRun = ({ messages }: Pick<MessagesByAuthor, 'messages'>) => messages.length > LONG_RUN

/**
 * Returns a function that tells whether messages must always be rendered, because the user is editing or reacting to
 * one of them, or the route links to one.
 */
function useMustRenderMessages() {
  const [chat, context] = [useChatStore(), injectChatWindowContext()]
  return (messages: readonly ChatMessageBase[]) => {
    const ids = [context?.focusedMessage.value, context?.reactingTo.value, chat.editingMessage].filter(id => id != null)
    return ids.length > 0 && messages.some(message => message instanceof Message && ids.includes(message.id))
  }
}
/**
 * Returns a function that tells whether a run must always be rendered, because of one of its messages or the composer.
 */
export function useMustRenderRun() {
  const mustRender = useMustRenderMessages()
  return ({ isLast, messages }: MessagesByAuthor) => Boolean(isLast) || mustRender(messages)
}

type ElementRef = Readonly<Ref<HTMLElement | null>>

/** In a long chat, renders a run only near the viewport. Long runs are always rendered, but not all of their slices. */
export function useVirtualizedRun(el: ElementRef, run: () => MessagesByAuthor) {
  const mustRender = useMustRenderRun()
  return useVirtualizedMessages(el, () => run().messages, {
    mustRender: () => isLongRun(run()) || mustRender(run()),
    spacing: RUN_SPACING,
  })
}
/** Renders a slice only near the viewport, unless `rendersWithRun` is true. */
export function useVirtualizedSlice(
  el: ElementRef,
  slice: () => { messages: ChatMessageBase[]; rendersWithRun: boolean },
) {
  const mustRender = useMustRenderMessages()
  const messages = () => slice().messages
  const part = useVirtualizedMessages(el, messages, {
    mustRender: () => slice().rendersWithRun || mustRender(messages()),
  })
  const canRender = useCanRender(messages())
  const isRendered = computed(
    () => part.isRendered.value && (canRender.value || part.isSelected.value || mustRender(messages())),
  )
  const style = computed(() =>
    part.isRendered.value && !isRendered.value ? { height: `${messages().length * LINE_HEIGHT}px` } : part.style.value,
  )
  return { isRendered, style }
}

/**
 * Returns whether messages can be rendered yet. When a chat opens, the visible ones come first, and the others when the
 * browser is idle.
 */
function useCanRender(messages: readonly ChatMessageBase[]): Readonly<Ref<boolean>> {
  const renderScheduler = injectChatWindowContext()?.renderScheduler
  if (!renderScheduler || renderScheduler.isLong.value || renderScheduler.isInitiallyVisible(messages)) return ref(true)
  return useWhenIdle('text')
}

function useVirtualizedMessages(
  el: ElementRef,
  messages: () => readonly ChatMessageBase[],
  { mustRender, spacing = 0 }: { mustRender(): boolean; spacing?: number },
) {
  const renderScheduler = injectChatWindowContext()?.renderScheduler
  const isAlwaysRendered = () => !renderScheduler?.isLong.value || mustRender()
  const { length } = messages()
  const height = spacing + length * LINE_HEIGHT
  const placeholderHeight = isAlwaysRendered() || renderScheduler?.reserveInFrame(length) ? null : height
  return useVirtualizedPart(el, { mustRender: isAlwaysRendered, placeholderHeight })
}
