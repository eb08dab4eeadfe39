import { useEventListener } from '@vueuse/core'
import { computed, onBeforeUnmount, onMounted, onScopeDispose, type Ref, ref, toRaw, watch } from 'vue'
import type { ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { injectChatWindowContext } from '../context.ts'
import { selectedRange } from './selection.ts'

/** How far outside the window, in pixels, something is still drawn. */
const MARGIN = 600
/** How many messages are drawn at once. What comes above that waits until it is seen to be near. */
const DRAWN_AT_ONCE = 50

/** How many messages a window shows at most as it opens, but for very high ones. */
const SEEN_FIRST = 30

/** As long as a chat shows no more than this, only whole days are left out. */
const SHORT_CHAT = 200

export type Nearness = ReturnType<typeof useNearness>

/** What a part of a chat is told. */
interface Listener {
  setVisible(isNear: boolean): void
  setSelected(isSelected: boolean): void
}

/** Makes a chat a virtualised list: tells its parts whether they are near enough to be drawn, or selected. */
export function useNearness(
  scrollWindow: Readonly<Ref<HTMLElement | null>>,
  messages: Readonly<Ref<readonly ChatMessageBase[]>>,
  target: Readonly<Ref<number | null>>,
) {
  // Not computed: all parts would be told of every single message that comes.
  const isLong = ref(false)
  watch(
    () => messages.value.length > SHORT_CHAT,
    value => {
      isLong.value = value
    },
    { immediate: true },
  )

  const seenFirst = computed(() => {
    const all = messages.value
    const at = target.value === null ? -1 : all.findIndex(message => toRaw(message as Message).id === target.value)
    const from = at < 0 ? -SEEN_FIRST : Math.max(0, at - SEEN_FIRST / 2)
    return new Set(all.slice(from, at < 0 ? undefined : from + SEEN_FIRST).map(toRaw))
  })

  const watched = new Map<Element, Listener>()
  let observer: IntersectionObserver | undefined
  watch(
    scrollWindow,
    root => {
      observer?.disconnect()
      if (!root) return
      observer = new IntersectionObserver(
        entries => {
          for (const { target, isIntersecting } of entries) watched.get(target)?.setVisible(isIntersecting)
        },
        { root, rootMargin: `${MARGIN}px 0px` },
      )
      for (const element of watched.keys()) observer.observe(element)
    },
    { flush: 'post' },
  )
  onScopeDispose(() => observer?.disconnect())

  let isAnySelected = false
  function followSelection() {
    const range = selectedRange()
    // Each letter in an editor moves its caret.
    if (!range && !isAnySelected) return
    isAnySelected = range !== null
    for (const [element, { setSelected }] of watched) setSelected(range?.intersectsNode(element) ?? false)
  }
  useEventListener(document, 'selectionchange', followSelection)

  let drawn = 0
  return {
    isLong,
    /** For whoever selects by code and can't wait: the browser tells of it a frame later. */
    followSelection,
    observe(element: Element, listener: Listener) {
      watched.set(element, listener)
      observer?.observe(element)
      if (isAnySelected) listener.setSelected(selectedRange()?.intersectsNode(element) ?? false)
      return () => {
        watched.delete(element)
        observer?.unobserve(element)
      }
    },
    /** Whether one of some messages is at the newest end, or around the message to which the user was led. */
    isSeenFirst: (some: readonly ChatMessageBase[]) => some.some(message => seenFirst.value.has(toRaw(message))),
    /** Whether so many messages can be drawn in this frame, too. */
    hasTimeFor(messages: number) {
      if (!drawn) requestAnimationFrame(() => (drawn = 0))
      drawn += messages
      return drawn <= DRAWN_AT_ONCE
    },
  }
}

interface Part {
  /** Is drawn wherever it is. */
  isNeeded(): boolean
  /** About how high it is, for what has never been drawn. */
  startsFar?: number | null
}
/**
 * A part of a chat that, far outside the window, keeps its height and draws nothing. What is selected is drawn wherever
 * it is: it would be copied without the rest, and a selection whose end is gone can't be made longer.
 */
export function useFarPart(el: Readonly<Ref<HTMLElement | null>>, { isNeeded, startsFar = null }: Part) {
  const context = injectChatWindowContext()
  const isNear = ref(startsFar === null)
  const height = ref(startsFar ?? 0)
  const isSelected = ref(false)
  const isDrawn = computed(() => isNear.value || isSelected.value || isNeeded())
  const style = computed(() => (isDrawn.value ? undefined : { height: `${height.value}px` }))
  function set(reason: Ref<boolean>, value: boolean) {
    if (reason.value && !value && el.value) height.value = el.value.getBoundingClientRect().height
    reason.value = value
  }
  const setVisible = (value: boolean) => set(isNear, value)
  const setSelected = (value: boolean) => set(isSelected, value)
  let stop: (() => void) | undefined
  onMounted(() => {
    if (el.value) stop = context?.nearness.observe(el.value, { setVisible, setSelected })
  })
  onBeforeUnmount(() => stop?.())
  return { isDrawn, isSelected, setVisible, style }
}
