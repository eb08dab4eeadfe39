import type { Point } from './matrix.ts'

export const degreesToRadians = (degrees: number) => (degrees * Math.PI) / 180
export const radiansToDegrees = (radians: number) => (radians * 180) / Math.PI

/** Whole degrees, clockwise from straight up on the screen. */
export function angleBetweenPoints(centre: Point, point: Point) {
  return Math.round(180 - radiansToDegrees(Math.atan2(point.x - centre.x, point.y - centre.y)))
}
