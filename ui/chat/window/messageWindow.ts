import { toRaw } from 'vue'
import { LARGEST_REQUEST, WINDOW_SIZE } from '#client/model/chat/context.ts'

export interface WindowInput {
  /** The ids of the loaded messages, in their order. */
  loadedIds: readonly number[]
  /** How many messages can be shown: the active and the pending ones. */
  assembledCount: number
  windowSize: number
  /** The message to centre on. */
  target: number | null
}

/** The lowest and the highest id to show. */
export function messageWindow({ loadedIds, assembledCount, windowSize, target }: WindowInput) {
  const [lowest = 0, to = 0] = [loadedIds[0], loadedIds.at(-1)]
  if (target !== null) {
    const from = Math.max(0, target - WINDOW_SIZE / 2)
    const isWide = to - from < windowSize
    // What surrounds a target that is there may be deleted or still to come.
    if (loadedIds.includes(target)) return { from: isWide ? lowest : loadedIds.find(id => id >= from)!, to }
    return { from: isWide ? Math.min(from, lowest) : from, to }
  }
  if (windowSize >= assembledCount || to < windowSize) return { from: lowest, to }
  return { from: loadedIds.at(1 - windowSize) ?? 0, to }
}

/** The part of a list, ordered by id, that the window spans; nothing when an end of it is not loaded. */
export function withinWindow<M extends { id: number }>(messages: readonly M[], window: { from: number; to: number }) {
  const first = messages.findIndex(message => toRaw(message).id === window.from)
  const last = messages.findLastIndex(message => toRaw(message).id === window.to)
  return first < 0 || last < 0 ? [] : messages.slice(first, last + 1)
}

/** Whether there is more to show above: in memory, or at the server. */
export const canLoadMore = ({ loadedIds, assembledCount, windowSize }: Omit<WindowInput, 'target'>) =>
  windowSize < assembledCount || (loadedIds.length > 0 && loadedIds[0] !== 0)

/** What to ask for next of the messages that are missing: of many, those beside the target or the newest. */
export function nextMissing(missing: readonly number[], target: number | null): readonly number[] {
  if (missing.length <= LARGEST_REQUEST) return missing
  const above = target === null ? -1 : missing.findIndex(id => id > target)
  return above < 0 ? missing.slice(-LARGEST_REQUEST) : missing.slice(above, above + LARGEST_REQUEST)
}
