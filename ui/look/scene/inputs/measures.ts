/** The sizes that all inputs on the canvas share. */
export const FONT = '16px sans-serif'
export const LINE_HEIGHT = 16 * 1.2
export const PADDING = 8
export const FIELD_RADIUS = 8
export const OPTION_HEIGHT = 4 + LINE_HEIGHT + 4
export const SCROLLBAR_WIDTH = 12

/**
 * Turns a place in a field into one in its visible text: on the padding into the nearest, and outside of the field into
 * one as far outside of the text.
 */
export function withinPadding(at: number, length: number) {
  if (at < 0) return at
  if (at > length) return at - 2 * PADDING
  return Math.max(Math.min(at - PADDING, length - 2 * PADDING - 1), 0)
}
