import { toRaw } from 'vue'
import { MAX_MESSAGES_PER_REQUEST, MESSAGE_WINDOW_SIZE } from '#client/model/chat/context.ts'

export interface WindowInput {
  /** IDs of the loaded messages, in their order. */
  loadedIds: readonly number[]
  /** Number of messages that can be shown: the active and the pending ones. */
  displayableCount: number
  windowSize: number
  /** ID of the message to center on. */
  target: number | null
}

/** Returns the lowest and the highest ID to show. */
export function messageWindow({ loadedIds, displayableCount, windowSize, target }: WindowInput) {
  const [lowest = 0, to = 0] = [loadedIds[0], loadedIds.at(-1)]
  if (target !== null) {
    const from = Math.max(0, target - MESSAGE_WINDOW_SIZE / 2)
    const hasRoomAbove = to - from < windowSize
    // Messages around a loaded target may be deleted or not loaded yet, so look for the next loaded ID.
    if (loadedIds.includes(target)) return { from: hasRoomAbove ? lowest : loadedIds.find(id => id >= from)!, to }
    return { from: hasRoomAbove ? Math.min(from, lowest) : from, to }
  }
  if (windowSize >= displayableCount || to < windowSize) return { from: lowest, to }
  return { from: loadedIds.at(1 - windowSize) ?? 0, to }
}

/**
 * Returns the messages inside the window, from a list ordered by ID. Returns none if an end of the window isn't loaded.
 */
export function withinWindow<M extends { id: number }>(messages: readonly M[], window: { from: number; to: number }) {
  const first = messages.findIndex(message => toRaw(message).id === window.from)
  const last = messages.findLastIndex(message => toRaw(message).id === window.to)
  return first < 0 || last < 0 ? [] : messages.slice(first, last + 1)
}

/** Whether there are older messages to show, in memory or on the server. */
export const canLoadMore = ({ loadedIds, displayableCount, windowSize }: Omit<WindowInput, 'target'>) =>
  windowSize < displayableCount || (loadedIds.length > 0 && loadedIds[0] !== 0)

/**
 * Returns the missing IDs to request next. If there are too many, starts with those after the target, or with the
 * newest.
 */
export function nextMissingIds(missing: readonly number[], target: number | null): readonly number[] {
  if (missing.length <= MAX_MESSAGES_PER_REQUEST) return missing
  const above = target === null ? -1 : missing.findIndex(id => id > target)
  return above < 0 ? missing.slice(-MAX_MESSAGES_PER_REQUEST) : missing.slice(above, above + MAX_MESSAGES_PER_REQUEST)
}
