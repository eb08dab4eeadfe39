import { computed, type Ref, ref, toRaw, watch } from 'vue'
import type { ChatMessageBase, Message } from '#client/model/chat/message.ts'

/** How many messages are drawn at once. What comes above that waits until it is seen to be near. */
const DRAWN_AT_ONCE = 50

/** How many messages a window shows at most as it opens, but for very high ones. */
const SEEN_FIRST = 30

/** As long as a chat shows no more than this, only whole days are left out. */
const SHORT_CHAT = 200

export type Drawing = ReturnType<typeof useDrawing>

/** What the parts of a chat have to know of it to decide whether they are drawn, and when. */
export function useDrawing(messages: Readonly<Ref<readonly ChatMessageBase[]>>, target: Readonly<Ref<number | null>>) {
  // Not computed: all parts would be told of every single message that comes.
  const isLong = ref(false)
  watch(
    () => messages.value.length > SHORT_CHAT,
    value => {
      isLong.value = value
    },
    { immediate: true },
  )

  const isTarget = (message: ChatMessageBase) => toRaw(message as Message).id === target.value
  const seenFirst = computed(() => {
    const all = messages.value
    const at = target.value === null ? -1 : all.findIndex(isTarget)
    const from = at < 0 ? -SEEN_FIRST : Math.max(0, at - SEEN_FIRST / 2)
    return new Set(all.slice(from, at < 0 ? undefined : from + SEEN_FIRST).map(toRaw))
  })

  let drawn = 0
  function hasTimeFor(count: number) {
    if (!drawn) requestAnimationFrame(() => (drawn = 0))
    drawn += count
    return drawn <= DRAWN_AT_ONCE
  }
  // What is missing between a target and the newest comes far from both: it would be drawn only to be left out again.
  watch(messages, (now, before) => {
    const added = now.length - before.length
    if (added > DRAWN_AT_ONCE && before.some(isTarget)) hasTimeFor(added)
  })

  return {
    isLong,
    /** Whether one of some messages is at the newest end, or around the message to which the user was led. */
    isSeenFirst: (some: readonly ChatMessageBase[]) => some.some(message => seenFirst.value.has(toRaw(message))),
    /** Whether so many messages can be drawn in this frame, too. */
    hasTimeFor,
  }
}
