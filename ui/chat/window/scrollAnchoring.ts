import { clamp, useEventListener, useMutationObserver, useResizeObserver } from '@vueuse/core'
import { type Ref, shallowRef, watch } from 'vue'

/**
 * Visible element and its distance from the newest end, which changes only when something below the element changes.
 */
interface Anchor {
  el: Element
  /** ID of its message, to find the element again after it was recreated. */
  id?: string
  fromEnd: number
}

/** User input other than scrolling. */
const ACTIONS: ('pointerdown' | 'keydown')[] = ['pointerdown', 'keydown']

/** Maximum duration of a browser's smooth scroll after a wheel event, in milliseconds. */
const WHEEL_TIME = 400

const topOf = (el: Element) => el.getBoundingClientRect().top
const bottomOf = (el: Element) => el.getBoundingClientRect().bottom

/**
 * Keeps the scroll position while messages above or below the viewport are added, removed or resized. The browsers'
 * scroll anchoring (`overflow-anchor`) jumps when something is rendered at the upper edge, and one browser has none. At
 * the newest end, nothing needs to be done: the reversed column stays there by itself.
 */
export function useScrollAnchoring(scrollWindow: Readonly<Ref<HTMLElement | null>>) {
  let anchors: Anchor[] = []
  /** Message that stays centered until the user acts, since the messages around it may load much later. */
  let centered: { id: number; top: number } | null = null
  /**
   * Remaining fraction of a pixel, since browsers scroll by whole pixels. It's added to the next correction; otherwise,
   * many new messages would gradually move the text.
   */
  let remainder = 0

  const wheel = useWheelTarget(scrollWindow)
  let lastHeight = 0
  let lastTop = 0

  const fromEnd = (root: HTMLElement, el: Element) => bottomOf(root) - root.scrollTop - topOf(el)
  function remember(root: HTMLElement) {
    lastHeight = root.scrollHeight
    lastTop = root.scrollTop
    anchors =
      root.scrollTop < 0 ? visibleElements(root).map(el => ({ el, id: idOf(el), fromEnd: fromEnd(root, el) })) : []
  }
  /** Returns by how much the content below the visible messages has grown, in pixels. */
  function growthBelow(root: HTMLElement) {
    for (const { el, id, fromEnd: before } of anchors) {
      const shown = el.isConnected ? el : id && messageIn(root, id)
      if (shown) return Math.min(fromEnd(root, shown) - before, roomBelowCaret(root))
    }
    return 0
  }
  /**
   * Browsers sometimes adjust `scrollTop` themselves when content changes. Returns the position without that, so that
   * it isn't corrected twice.
   */
  function uncorrectedPosition(root: HTMLElement, growth: number) {
    const oldest = root.clientHeight - root.scrollHeight
    // At the oldest end, browsers adjust the position as soon as the content below shrinks.
    if (lastTop < oldest && root.scrollTop <= oldest + 1) return lastTop
    // During scrolling, they may measure from the oldest message, and have then already followed any growth below. Only
    // growth beyond the viewport's height can be distinguished from the user's own scrolling.
    const hasFollowed = growth > root.clientHeight && lastTop - root.scrollTop > growth / 2
    return hasFollowed ? root.scrollTop + growth : root.scrollTop
  }
  function restorePosition() {
    const root = scrollWindow.value
    if (!root) return
    // If the centered message has been deleted, keep the scroll position as usual.
    const isCentered = centered !== null && center(centered.id) !== null
    if (!isCentered && root.scrollTop < 0) {
      const hasChanged = root.scrollHeight !== lastHeight
      const growth = hasChanged ? growthBelow(root) : 0
      const from = hasChanged ? uncorrectedPosition(root, growth) : root.scrollTop
      const top = wheel.targetPosition(hasChanged, growth) ?? from + remainder - growth
      if (Math.abs(top - root.scrollTop) >= 1) root.scrollTo({ top, behavior: 'instant' })
      remainder = clamp(top - root.scrollTop, -1, 1)
    }
    if (centered) centered.top = root.scrollTop
    remember(root)
    wheel.trackPosition(root.scrollTop)
  }
  function center(id: number) {
    const root = scrollWindow.value
    const message = root && messageIn(root, id)
    message?.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
    centered = { id, top: root?.scrollTop ?? 0 }
    return message
  }
  function onScroll() {
    if (centered && Math.abs(scrollWindow.value!.scrollTop - centered.top) > 1) centered = null
    restorePosition()
  }
  useEventListener(scrollWindow, 'scroll', onScroll, { passive: true })

  const content = shallowRef<HTMLElement | null>(null)
  const findContent = () => {
    content.value = contentOf(scrollWindow.value)
  }
  watch(scrollWindow, findContent, { flush: 'post' })
  useMutationObserver(scrollWindow, findContent, { childList: true })
  useResizeObserver(content, restorePosition)

  const release = () => {
    centered = null
  }
  useEventListener(window, ACTIONS, release, { capture: true, passive: true })
  // Don't wait for the scroll event: changes before it would be missing in the wheel's target position.
  useEventListener(scrollWindow, 'wheel', release, { passive: true })

  return {
    release,
    /** Scrolls a message to the center and keeps it there. Returns null if the message isn't rendered. */
    center,
  }
}

/**
 * Tracks the target position of smooth wheel scrolling. The browser measures it from the oldest message, so it would
 * scroll too far, even to the very first message, if the content's height changes meanwhile.
 */
function useWheelTarget(scrollWindow: Readonly<Ref<HTMLElement | null>>) {
  let [lastTop, target, endTime] = [0, 0, 0]
  let isTakenOver = false
  const isScrolling = () => performance.now() < endTime
  useEventListener(
    scrollWindow,
    'wheel',
    ({ ctrlKey, deltaY }) => {
      const { scrollHeight, clientHeight } = scrollWindow.value!
      if (ctrlKey || !deltaY) return
      if (!isScrolling()) [target, isTakenOver] = [lastTop, false]
      target = clamp(target + deltaY, clientHeight - scrollHeight, 0)
      endTime = performance.now() + WHEEL_TIME
    },
    { passive: true },
  )
  useEventListener(window, ACTIONS, () => (endTime = 0), { capture: true, passive: true })
  return {
    /**
     * Returns the position to scroll to if the content has changed during a wheel scroll. Null while the browser can do
     * it alone.
     */
    targetPosition(hasChanged: boolean, growthBelow: number) {
      target -= growthBelow
      isTakenOver ||= hasChanged
      return isTakenOver && isScrolling() ? target : null
    },
    /** Remembers the last known position, since at the first wheel event the browser may have scrolled already. */
    trackPosition(top: number) {
      lastTop = top
    },
  }
}

/** Returns the element with the days and the composer, or the prompt shown before they load. */
const contentOf = (root: HTMLElement | null) => (root?.firstElementChild ?? null) as HTMLElement | null
const idOf = (el: Element) => (el as HTMLElement).dataset.messageId
const messageIn = (root: HTMLElement, id: number | string) =>
  root.querySelector<HTMLElement>(`.message[data-message-id="${id}"]`)

/**
 * Returns visible elements, from top to bottom. If the upper edge cuts through a message, its first element below the
 * edge comes first.
 */
function visibleElements(root: HTMLElement): Element[] {
  const { top, bottom } = root.getBoundingClientRect()
  const visible = visibleMessages(root)
  const [cut] = visible
  if (!cut || topOf(cut) >= top) return visible
  const line = [...cut.querySelectorAll('*')].find(el => topOf(el) >= top && topOf(el) < bottom)
  return line ? [line, ...visible] : [...visible.slice(1), cut]
}

/** Returns the visible messages, from top to bottom. */
function visibleMessages(root: HTMLElement): Element[] {
  const { top, bottom } = root.getBoundingClientRect()
  const messages = [...(contentOf(root)?.children ?? [])]
    .filter(day => bottomOf(day) > top && topOf(day) < bottom)
    .flatMap(day => [...day.querySelectorAll('.message')])
  const visible: Element[] = []
  for (let at = firstBelow(messages, top); at < messages.length && topOf(messages[at]!) < bottom; at++)
    visible.push(messages[at]!)
  return visible
}
/** Returns the IDs of the visible messages that are stored. */
export const visibleMessageIds = (root: HTMLElement) =>
  visibleMessages(root).flatMap(el => (idOf(el) ? Number(idOf(el)) : []))

/** Returns the index of the first message that ends below an edge. */
function firstBelow(messages: readonly Element[], edge: number) {
  let [from, to] = [0, messages.length]
  while (from < to) {
    const middle = (from + to) >> 1
    if (bottomOf(messages[middle]!) > edge) to = middle
    else from = middle + 1
  }
  return from
}

/**
 * Returns how far the text can move down before the caret leaves the viewport, in pixels. Infinite if the caret isn't
 * in view.
 */
function roomBelowCaret(root: HTMLElement) {
  const { activeElement } = document
  const selection = getSelection()
  if (!root.contains(activeElement) || activeElement === root || !selection?.rangeCount) return Infinity
  const { top, bottom } = root.getBoundingClientRect()
  const range = selection.getRangeAt(0)
  // In an empty line, the caret's range has no size, but the line's element has.
  const { startContainer: line } = range
  const caret = (line instanceof Element && !line.textContent ? line : range).getBoundingClientRect()
  return caret.height && caret.bottom > top && caret.bottom <= bottom ? bottom - caret.bottom : Infinity
}
