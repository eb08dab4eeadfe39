import { unbuilt } from '../../unbuilt.ts'

export interface WindowInput {
  /** In their order. */
  loadedIds: readonly number[]
  /** Of the active and the pending messages. */
  assembledCount: number
  windowSize: number
  /** The message to centre on. */
  target: number | null
}

/** The lowest and the highest id to show. */
export const messageWindow: (input: WindowInput) => { from: number; to: number } = unbuilt

/** The part of a list, ordered by id, that the window spans; nothing when an end of it is not loaded. */
export const withinWindow: <M extends { id: number }>(
  messages: readonly M[],
  window: { from: number; to: number },
) => M[] = unbuilt

/** Whether there is more to show above: in memory, or at the server. */
export const canLoadMore: (input: Omit<WindowInput, 'target'>) => boolean = unbuilt
