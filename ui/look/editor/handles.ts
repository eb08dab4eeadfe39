import type { SceneNode } from '../scene/sceneNode.ts'
import { ACTIVE_HANDLE_SIZE, HANDLE_SIZE, ROTATION_STEM_LENGTH } from '../values/geometry.ts'
import { ResizeHandle } from '../values/kinds.ts'
import { type Point, transform } from '../values/matrix.ts'
import { HANDLE_SIDES } from './gestures/resizeBox.ts'

/** The shape of a handle in device pixels: a line with round ends, or a circle if it has no length. */
export interface HandleShape {
  from: Point
  to: Point
  radius: number
}
export interface ResizePermission {
  canResizeWidth: boolean
  canResizeHeight: boolean
}
/** Minimum length of an edge that has a handle in its center, in CSS pixels. */
const SHORTEST_EDGE = 5 * HANDLE_SIZE

const along = (start: Point, direction: Point, length: number): Point => ({
  x: start.x + direction.x * length,
  y: start.y + direction.y * length,
})
/** Returns the unit vector from one point to another, or null if they are equal. */
function directionOf(from: Point, to: Point): Point | null {
  const [x, y] = [to.x - from.x, to.y - from.y]
  const length = Math.hypot(x, y)
  return length ? { x: x / length, y: y / length } : null
}
const pointOf = ({ worldMatrix, lastWidth, lastHeight }: SceneNode, x: number, y: number) =>
  transform(worldMatrix, { x: x * lastWidth, y: y * lastHeight })

/** Returns the resize handles of a box at its position in the last layout, in the order of hit testing. */
export function resizeHandlesOf(
  node: SceneNode,
  { canResizeWidth, canResizeHeight }: ResizePermission,
  pixelRatio: number,
  active: ResizeHandle | null = null,
) {
  const handles = new Map<ResizeHandle, HandleShape>()
  const [topLeft, topRight, bottomLeft] = [pointOf(node, 0, 0), pointOf(node, 1, 0), pointOf(node, 0, 1)]
  const isLong = (end: Point) => Math.hypot(end.x - topLeft.x, end.y - topLeft.y) >= SHORTEST_EDGE * pixelRatio
  const [hasTop, hasLeft] = [canResizeHeight && isLong(topRight), canResizeWidth && isLong(bottomLeft)]

  for (const handle of ALL_HANDLES) {
    const [sideX, sideY] = HANDLE_SIDES[handle]
    const isCorner = sideX !== 0 && sideY !== 0
    if (isCorner ? !(canResizeWidth && canResizeHeight) : sideX ? !hasLeft : !hasTop) continue
    const radius = ((handle === active ? ACTIVE_HANDLE_SIZE : HANDLE_SIZE) / 2) * pixelRatio
    const middle = pointOf(node, (sideX + 1) / 2, (sideY + 1) / 2)
    const direction = isCorner ? null : directionOf(topLeft, sideX ? bottomLeft : topRight)
    const [from, to] = direction
      ? [along(middle, direction, -radius), along(middle, direction, radius)]
      : [middle, middle]
    handles.set(handle, { from, to, radius })
  }
  return handles
}
const ALL_HANDLES = Object.values(ResizeHandle).filter(value => typeof value === 'number')

/** Returns the rotation handle: a circle on a stem above the center of the top edge. */
export function rotationHandleOf(node: SceneNode, pixelRatio: number) {
  const stemStart = pointOf(node, 0.5, 0)
  const up = directionOf(transform(node.worldMatrix, { x: 0, y: 0 }), transform(node.worldMatrix, { x: 0, y: -1 }))
  const direction = up ?? { x: 0, y: -1 }
  const radius = (HANDLE_SIZE / 2) * pixelRatio
  const stemEnd = along(stemStart, direction, ROTATION_STEM_LENGTH * pixelRatio)
  const middle = along(stemEnd, direction, radius)
  return { stemStart, stemEnd, circle: { from: middle, to: middle, radius } satisfies HandleShape }
}

/**
 * Whether a point is on a handle. `reach` enlarges the hit area for touch input, which is less precise than a mouse.
 */
export function isOnHandle({ from, to, radius }: HandleShape, point: Point, reach = 0) {
  const [lengthX, lengthY] = [to.x - from.x, to.y - from.y]
  const length = lengthX ** 2 + lengthY ** 2
  const share = length ? ((point.x - from.x) * lengthX + (point.y - from.y) * lengthY) / length : 0
  const nearest = Math.min(Math.max(share, 0), 1)
  return Math.hypot(point.x - from.x - lengthX * nearest, point.y - from.y - lengthY * nearest) <= radius + reach
}
