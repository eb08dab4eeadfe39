/** The six numbers of a 2D canvas transform. A matrix object for each box and frame would cost too much. */
export type Matrix = readonly [a: number, b: number, c: number, d: number, e: number, f: number]
export interface Point {
  x: number
  y: number
}

export const IDENTITY: Matrix = [1, 0, 0, 1, 0, 0]
export const translation = (x: number, y: number): Matrix => [1, 0, 0, 1, x, y]
export const scaling = (factor: number): Matrix => [factor, 0, 0, factor, 0, 0]

export function rotation(degrees: number): Matrix {
  const angle = (degrees * Math.PI) / 180
  const cos = Math.cos(angle)
  const sin = Math.sin(angle)
  return [cos, sin, -sin, cos, 0, 0]
}

function multiplyTwo([a, b, c, d, e, f]: Matrix, [g, h, i, j, k, l]: Matrix): Matrix {
  return [a * g + c * h, b * g + d * h, a * i + c * j, b * i + d * j, a * k + c * l + e, b * k + d * l + f]
}
/** Multiplies matrices. The last one is applied to a point first. */
export const multiply = (first: Matrix, ...others: Matrix[]): Matrix => others.reduce(multiplyTwo, first)

/** Returns the inverse. Its numbers aren't finite if the matrix isn't invertible. */
export function inverse([a, b, c, d, e, f]: Matrix): Matrix {
  const area = a * d - b * c
  return [d / area, -b / area, -c / area, a / area, (c * f - d * e) / area, (b * e - a * f) / area]
}

export const transform = ([a, b, c, d, e, f]: Matrix, { x, y }: Point): Point => ({
  x: a * x + c * y + e,
  y: b * x + d * y + f,
})
/** Transforms a distance, without the translation. */
export const transformDelta = ([a, b, c, d]: Matrix, { x, y }: Point): Point => ({ x: a * x + c * y, y: b * x + d * y })

/** Returns the factor by which horizontal lengths are scaled. */
export const horizontalScaleOf = ([a, b]: Matrix) => Math.hypot(a, b)
