import { clamp, useEventListener, useMutationObserver, useResizeObserver } from '@vueuse/core'
import { type Ref, shallowRef, watch } from 'vue'

/** Something in view, and how far it is from the newest end: that changes only when something below it does. */
interface Mark {
  el: Element
  /** The id of its message, by which it is found when it was drawn anew. */
  id?: string
  fromEnd: number
}

/** What a user does, but for scrolling. */
const ACTIONS: ('pointerdown' | 'keydown')[] = ['pointerdown', 'keydown']

/** How long, in milliseconds, a browser takes at most to scroll smoothly as far as the wheel asked. */
const WHEEL_TIME = 400

const topOf = (el: Element) => el.getBoundingClientRect().top
const bottomOf = (el: Element) => el.getBoundingClientRect().bottom

/**
 * Whoever has scrolled up keeps their place, whatever comes or takes its height above and below. The browsers' own way
 * (`overflow-anchor`) leaps where something is drawn at the upper edge, and one of them has none.
 * At the newest end nothing is held: there the reversed column follows by itself.
 */
export function useReadersPlace(scrollWindow: Readonly<Ref<HTMLElement | null>>) {
  let marks: Mark[] = []
  /** Stays in the middle until the user acts: what surrounds it may come much later. */
  let centred: { id: number; top: number } | null = null
  /** Browsers scroll by whole pixels. What is missing counts the next time, or much news would move the text after all. */
  let missing = 0

  const wheel = useWheelGoal(scrollWindow)
  let height = 0
  let place = 0

  const fromEnd = (root: HTMLElement, el: Element) => bottomOf(root) - root.scrollTop - topOf(el)
  function remember(root: HTMLElement) {
    height = root.scrollHeight
    place = root.scrollTop
    marks = root.scrollTop < 0 ? seenIn(root).map(el => ({ el, id: idOf(el), fromEnd: fromEnd(root, el) })) : []
  }
  /** By how much what is below the reader has grown. */
  function growthBelow(root: HTMLElement) {
    for (const { el, id, fromEnd: before } of marks) {
      const shown = el.isConnected ? el : id && messageIn(root, id)
      if (shown) return Math.min(fromEnd(root, shown) - before, roomBelowCaret(root))
    }
    return 0
  }
  /**
   * Where the user was, without what the browser itself has done, which would count twice. At the oldest end it moves
   * them as soon as less is below. While they scroll, it may measure from the oldest message: then it has followed
   * whatever came below. Only what is higher than the window can be told from their own scrolling.
   */
  function placeBefore(root: HTMLElement, growth: number) {
    const oldest = root.clientHeight - root.scrollHeight
    if (place < oldest && root.scrollTop <= oldest + 1) return place
    const hasFollowed = growth > root.clientHeight && place - root.scrollTop > growth / 2
    return hasFollowed ? root.scrollTop + growth : root.scrollTop
  }
  function hold() {
    const root = scrollWindow.value
    if (!root) return
    // Who was led to a message that was deleted since keeps their place, too.
    const isLed = centred !== null && centre(centred.id) !== null
    if (!isLed && root.scrollTop < 0) {
      const hasChanged = root.scrollHeight !== height
      const growth = hasChanged ? growthBelow(root) : 0
      const from = hasChanged ? placeBefore(root, growth) : root.scrollTop
      const top = wheel.lead(hasChanged, growth) ?? from + missing - growth
      if (Math.abs(top - root.scrollTop) >= 1) root.scrollTo({ top, behavior: 'instant' })
      missing = clamp(top - root.scrollTop, -1, 1)
    }
    if (centred) centred.top = root.scrollTop
    remember(root)
    wheel.reach(root.scrollTop)
  }
  function centre(id: number) {
    const root = scrollWindow.value
    const message = root && messageIn(root, id)
    message?.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
    centred = { id, top: root?.scrollTop ?? 0 }
    return message
  }
  function onScroll() {
    if (centred && Math.abs(scrollWindow.value!.scrollTop - centred.top) > 1) centred = null
    hold()
  }
  useEventListener(scrollWindow, 'scroll', onScroll, { passive: true })

  const content = shallowRef<HTMLElement | null>(null)
  const findContent = () => {
    content.value = contentOf(scrollWindow.value)
  }
  watch(scrollWindow, findContent, { flush: 'post' })
  useMutationObserver(scrollWindow, findContent, { childList: true })
  useResizeObserver(content, hold)

  const release = () => {
    centred = null
  }
  useEventListener(window, ACTIONS, release, { capture: true, passive: true })
  // Not only once it has scrolled: what comes before that would be missing in the wheel's goal.
  useEventListener(scrollWindow, 'wheel', release, { passive: true })

  return {
    release,
    /** Brings a message to the middle of the window and keeps it there; null when it is not there. */
    centre,
  }
}

/**
 * Knows where the wheel leads to. The browser measures the goal of a smooth scroll from the oldest message: when the
 * content changes its height on the way, it would run on, even to the very first.
 */
function useWheelGoal(scrollWindow: Readonly<Ref<HTMLElement | null>>) {
  let [latest, goal, ends] = [0, 0, 0]
  let isLed = false
  const isOnItsWay = () => performance.now() < ends
  useEventListener(
    scrollWindow,
    'wheel',
    ({ ctrlKey, deltaY }) => {
      const { scrollHeight, clientHeight } = scrollWindow.value!
      if (ctrlKey || !deltaY) return
      if (!isOnItsWay()) [goal, isLed] = [latest, false]
      goal = clamp(goal + deltaY, clientHeight - scrollHeight, 0)
      ends = performance.now() + WHEEL_TIME
    },
    { passive: true },
  )
  useEventListener(window, ACTIONS, () => (ends = 0), { capture: true, passive: true })
  return {
    /** Once the content has changed on the way: where to be, until the wheel rests. Null while the browser leads. */
    lead(hasChanged: boolean, growthBelow: number) {
      goal -= growthBelow
      isLed ||= hasChanged
      return isLed && isOnItsWay() ? goal : null
    },
    /** What the page knows of the place when the wheel begins to turn may be on the way already. */
    reach(top: number) {
      latest = top
    },
  }
}

/** The days and the composer; before they are there, a prompt. */
const contentOf = (root: HTMLElement | null) => (root?.firstElementChild ?? null) as HTMLElement | null
const idOf = (el: Element) => (el as HTMLElement).dataset.messageId
const messageIn = (root: HTMLElement, id: number | string) =>
  root.querySelector<HTMLElement>(`.message[data-message-id="${id}"]`)

/** Something in view, from the top on. Of a message that the upper edge cuts, what begins below the edge comes first. */
function seenIn(root: HTMLElement): Element[] {
  const { top, bottom } = root.getBoundingClientRect()
  const seen = messagesIn(root)
  const [cut] = seen
  if (!cut || topOf(cut) >= top) return seen
  const line = [...cut.querySelectorAll('*')].find(el => topOf(el) >= top && topOf(el) < bottom)
  return line ? [line, ...seen] : [...seen.slice(1), cut]
}

/** The messages in view, from the top on. */
function messagesIn(root: HTMLElement): Element[] {
  const { top, bottom } = root.getBoundingClientRect()
  const messages = [...(contentOf(root)?.children ?? [])]
    .filter(day => bottomOf(day) > top && topOf(day) < bottom)
    .flatMap(day => [...day.querySelectorAll('.message')])
  const seen: Element[] = []
  for (let at = firstBelow(messages, top); at < messages.length && topOf(messages[at]!) < bottom; at++)
    seen.push(messages[at]!)
  return seen
}
/** The ids of those that are stored. */
export const messagesSeenIn = (root: HTMLElement) => messagesIn(root).flatMap(el => (idOf(el) ? Number(idOf(el)) : []))

/** The place of the first that ends below an edge. */
function firstBelow(messages: readonly Element[], edge: number) {
  let [from, to] = [0, messages.length]
  while (from < to) {
    const middle = (from + to) >> 1
    if (bottomOf(messages[middle]!) > edge) to = middle
    else from = middle + 1
  }
  return from
}

/** How far the text may move down until the caret, if it is in view, would be out of it. */
function roomBelowCaret(root: HTMLElement) {
  const { activeElement } = document
  const selection = getSelection()
  if (!root.contains(activeElement) || activeElement === root || !selection?.rangeCount) return Infinity
  const { top, bottom } = root.getBoundingClientRect()
  const range = selection.getRangeAt(0)
  // In an empty line a caret has no box, but the line has.
  const { startContainer: line } = range
  const caret = (line instanceof Element && !line.textContent ? line : range).getBoundingClientRect()
  return caret.height && caret.bottom > top && caret.bottom <= bottom ? bottom - caret.bottom : Infinity
}
