import type { Point } from './matrix.ts'

/** The smallest width and height that resizing leaves. */
export const MIN_NODE_SIZE = 10
/** The width and height of a new box. */
export const NEW_NODE_SIZE = 100
/** With Shift held, in degrees. */
export const ROTATION_SNAP_STEP = 15
export const ROTATION_STEM_LENGTH = 16
/** Also the thickness of a side handle, which is twice as long. */
export const HANDLE_SIZE = 15
export const ACTIVE_HANDLE_SIZE = 20
export const DRAW_POINT_RADIUS = 5
/** Beyond it a release after panning is no click. */
export const PAN_CLICK_TOLERANCE = 10

/** Halves round up. */
export const snapToStep = (value: number, step: number) => Math.round(value / step) * step || 0

/** The point on the other side of the centre, as far away. */
export const mirrorPoint = <Place extends Point>(point: Place, centre: Point): Place => ({
  ...point,
  x: 2 * centre.x - point.x,
  y: 2 * centre.y - point.y,
})
