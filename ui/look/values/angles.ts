import type { Point } from './matrix.ts'

export const degreesToRadians = (degrees: number) => (degrees * Math.PI) / 180
export const radiansToDegrees = (radians: number) => (radians * 180) / Math.PI

/** Returns the angle from the center to the point, in whole degrees clockwise from the top. */
export function angleBetweenPoints(centre: Point, point: Point) {
  return Math.round(180 - radiansToDegrees(Math.atan2(point.x - centre.x, point.y - centre.y)))
}
