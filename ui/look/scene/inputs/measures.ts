/** The sizes that all inputs on the canvas share. */
export const FONT = '16px sans-serif'
export const LINE_HEIGHT = 16 * 1.2
export const PADDING = 8
export const FIELD_RADIUS = 8
export const OPTION_HEIGHT = 4 + LINE_HEIGHT + 4
export const SCROLLBAR_WIDTH = 12

/** Counts from the padding of a field. On the padding the nearest text is meant, outside of the field what isn't seen. */
export function withinPadding(at: number, length: number) {
  if (at < 0) return at
  if (at > length) return at - 2 * PADDING
  return Math.max(Math.min(at - PADDING, length - 2 * PADDING - 1), 0)
}
