/** The sizes that all inputs on the canvas share. */
export const FONT = '16px sans-serif'
export const LINE_HEIGHT = 16 * 1.2
export const PADDING = 8
export const FIELD_RADIUS = 8
export const OPTION_HEIGHT = 4 + LINE_HEIGHT + 4
export const SCROLLBAR_WIDTH = 12
