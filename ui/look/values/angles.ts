import type { Point } from './matrix.ts'

export const degreesToRadians = (degrees: number) => (degrees * Math.PI) / 180
export const radiansToDegrees = (radians: number) => (radians * 180) / Math.PI

/** Returns the angle from the center to the point, in whole degrees clockwise from the top. */
export function angleBetweenPoints(center: Point, point: Point) {
  return Math.round(180 - radiansToDegrees(Math.atan2(point.x - center.x, point.y - center.y)))
}
