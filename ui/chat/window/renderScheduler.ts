import { computed, type Ref, ref, toRaw, watch } from 'vue'
import type { ChatMessageBase, Message } from '#client/model/chat/message.ts'

/**
 * Maximum number of messages rendered in one frame. More are rendered only once they are known to be near the viewport.
 */
const MAX_PER_FRAME = 50

/** Number of messages that fill all but very high windows when a chat opens. */
const INITIALLY_VISIBLE = 30

/** Maximum number of messages in a short chat, where only whole days are left out of rendering, not single runs. */
const SHORT_CHAT = 200

export type RenderScheduler = ReturnType<typeof useRenderScheduler>

/** Provides what the parts of a chat need to decide whether and when they are rendered. */
export function useRenderScheduler(
  messages: Readonly<Ref<readonly ChatMessageBase[]>>,
  target: Readonly<Ref<number | null>>,
) {
  // Not a computed value, which would notify all parts about every new message.
  const isLong = ref(false)
  watch(
    () => messages.value.length > SHORT_CHAT,
    value => {
      isLong.value = value
    },
    { immediate: true },
  )

  const isTarget = (message: ChatMessageBase) => toRaw(message as Message).id === target.value
  const initiallyVisible = computed(() => {
    const all = messages.value
    const at = target.value === null ? -1 : all.findIndex(isTarget)
    const from = at < 0 ? -INITIALLY_VISIBLE : Math.max(0, at - INITIALLY_VISIBLE / 2)
    return new Set(all.slice(from, at < 0 ? undefined : from + INITIALLY_VISIBLE).map(toRaw))
  })

  let reserved = 0
  function reserveInFrame(count: number) {
    if (!reserved) requestAnimationFrame(() => (reserved = 0))
    reserved += count
    return reserved <= MAX_PER_FRAME
  }
  // Missing messages between a linked message and the newest one are far from the viewport. Counting them here uses up
  // the frame's limit, so that they aren't rendered only to be removed again.
  watch(messages, (now, before) => {
    const added = now.length - before.length
    if (added > MAX_PER_FRAME && before.some(isTarget)) reserveInFrame(added)
  })

  return {
    isLong,
    /** Whether any of the messages is among the newest, or near the message that the route links to. */
    isInitiallyVisible: (some: readonly ChatMessageBase[]) =>
      some.some(message => initiallyVisible.value.has(toRaw(message))),
    /** Adds messages to the current frame's count, and returns whether it's still within the limit. */
    reserveInFrame,
  }
}
