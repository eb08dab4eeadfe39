import type { Matrix } from '../values/matrix.ts'

/** A part of the canvas, in device pixels. */
export interface Area {
  left: number
  top: number
  right: number
  bottom: number
}

export const doOverlap = (a: Area, b: Area) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom

export const intersection = (a: Area, b: Area): Area => ({
  left: Math.max(a.left, b.left),
  top: Math.max(a.top, b.top),
  right: Math.min(a.right, b.right),
  bottom: Math.min(a.bottom, b.bottom),
})

/** Returns the smallest area that contains both. */
export const union = (a: Area | null, b: Area): Area =>
  a
    ? {
        left: Math.min(a.left, b.left),
        top: Math.min(a.top, b.top),
        right: Math.max(a.right, b.right),
        bottom: Math.max(a.bottom, b.bottom),
      }
    : b

export const inflate = ({ left, top, right, bottom }: Area, by: number): Area => ({
  left: left - by,
  top: top - by,
  right: right + by,
  bottom: bottom + by,
})
export const translate = ({ left, top, right, bottom }: Area, x: number, y: number): Area => ({
  left: left + x,
  top: top + y,
  right: right + x,
  bottom: bottom + y,
})

/** Returns the bounding area of a transformed rectangle. */
export function transformedBounds([a, b, c, d, e, f]: Matrix, { left, top, right, bottom }: Area): Area {
  const [x, y] = [a * left + c * top + e, b * left + d * top + f]
  const [acrossX, acrossY] = [a * (right - left), b * (right - left)]
  const [downX, downY] = [c * (bottom - top), d * (bottom - top)]
  return {
    left: x + Math.min(0, acrossX) + Math.min(0, downX),
    top: y + Math.min(0, acrossY) + Math.min(0, downY),
    right: x + Math.max(0, acrossX) + Math.max(0, downX),
    bottom: y + Math.max(0, acrossY) + Math.max(0, downY),
  }
}
