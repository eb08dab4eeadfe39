import type { Point } from './matrix.ts'

/** Minimum width and height of a resized box, in pixels. */
export const MIN_NODE_SIZE = 10
/** Width and height of a new box, in pixels. */
export const NEW_NODE_SIZE = 100
/** Rotation step while Shift is held, in degrees. */
export const ROTATION_SNAP_STEP = 15
export const ROTATION_STEM_LENGTH = 16
/** Size of a corner handle and thickness of a side handle, which is twice as long; in pixels. */
export const HANDLE_SIZE = 15
export const ACTIVE_HANDLE_SIZE = 20
export const DRAW_POINT_RADIUS = 5
/** Maximum pointer movement, in pixels, for a press and release to count as a click. */
export const PAN_CLICK_TOLERANCE = 10

/** Rounds to the nearest multiple of the step; halves round up. */
export const snapToStep = (value: number, step: number) => Math.round(value / step) * step || 0

/** Returns the point reflected through the center. */
export const mirrorPoint = <Place extends Point>(point: Place, center: Point): Place => ({
  ...point,
  x: 2 * center.x - point.x,
  y: 2 * center.y - point.y,
})
