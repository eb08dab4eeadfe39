/** Font and sizes (in pixels) that all inputs on the canvas share. */
export const FONT = '16px sans-serif'
export const LINE_HEIGHT = 16 * 1.2
export const PADDING = 8
export const FIELD_RADIUS = 8
export const OPTION_HEIGHT = 4 + LINE_HEIGHT + 4
export const SCROLLBAR_WIDTH = 12

/**
 * Converts a position in a field to a position in its visible text. Positions on the padding move to the nearest edge
 * of the text, and positions outside of the field keep their distance.
 */
export function toTextPosition(at: number, length: number) {
  if (at < 0) return at
  if (at > length) return at - 2 * PADDING
  return Math.max(Math.min(at - PADDING, length - 2 * PADDING - 1), 0)
}
