import { MIN_NODE_SIZE } from '../../values/geometry.ts'
import { ResizeHandle } from '../../values/kinds.ts'
import {
  inverse,
  multiply,
  type Point,
  rotation,
  scaling,
  transform,
  transformDelta,
  translation,
} from '../../values/matrix.ts'
import type { Size } from '../../scene/view.ts'
import type { PlacementArea } from './placementArea.ts'

/** Position and size of a box before its rotation. */
export interface Box extends Point, Size {}
/** Rotation of a box around its center, and scale from its corner. */
export interface BoxTransform {
  rotationInDegrees: number
  scale: number
}

type Side = -1 | 0 | 1
/** The edges that each handle moves: -1 is the left or top edge, 1 is the right or bottom edge. */
export const HANDLE_SIDES: Record<ResizeHandle, readonly [x: Side, y: Side]> = {
  [ResizeHandle.BottomLeft]: [-1, 1],
  [ResizeHandle.BottomRight]: [1, 1],
  [ResizeHandle.TopLeft]: [-1, -1],
  [ResizeHandle.TopRight]: [1, -1],
  [ResizeHandle.Bottom]: [0, 1],
  [ResizeHandle.Left]: [-1, 0],
  [ResizeHandle.Right]: [1, 0],
  [ResizeHandle.Top]: [0, -1],
}

/** Snaps all four edges to the grid. */
export function snapBox(box: Box, { width, height, snap }: PlacementArea): Box {
  const near = snap(box)
  const far = snap({ x: box.x + box.width, y: box.y + box.height })
  const [x, y] = [Math.max(near.x, 0), Math.max(near.y, 0)]
  return {
    x,
    y,
    width: Math.max(Math.min(far.x, width) - x, MIN_NODE_SIZE),
    height: Math.max(Math.min(far.y, height) - y, MIN_NODE_SIZE),
  }
}

/**
 * Resizes a box by a movement of the pointer in the parent's coordinates. The edge opposite the handle stays in place
 * on the screen.
 */
export function resizeBox(
  box: Box,
  handle: ResizeHandle,
  deltaInParent: Point,
  boxTransform: BoxTransform,
  area: PlacementArea,
): Box {
  const [sideX, sideY] = HANDLE_SIDES[handle]
  const delta = transformDelta(
    inverse(multiply(rotation(boxTransform.rotationInDegrees), scaling(boxTransform.scale))),
    deltaInParent,
  )
  const far = { x: box.x + box.width, y: box.y + box.height }
  const movedNear = area.snap({ x: box.x + delta.x, y: box.y + delta.y })
  const movedFar = area.snap({ x: far.x + delta.x, y: far.y + delta.y })
  const lengthOf = (side: Side, length: number, moved: { near: number; far: number }) =>
    side ? Math.max(side < 0 ? moved.near : moved.far, MIN_NODE_SIZE) : length
  const width = lengthOf(sideX, box.width, { near: far.x - movedNear.x, far: movedFar.x - box.x })
  const height = lengthOf(sideY, box.height, { near: far.y - movedNear.y, far: movedFar.y - box.y })

  const fixedPoint = (size: Size) => ({ x: sideX < 0 ? size.width : 0, y: sideY < 0 ? size.height : 0 })
  const fixed = toParentPoint(box, fixedPoint(box), boxTransform)
  function resizedTo(size: Size): Box {
    const moved = toParentPoint({ ...box, ...size }, fixedPoint(size), boxTransform)
    return { x: box.x + fixed.x - moved.x, y: box.y + fixed.y - moved.y, ...size }
  }
  // Apply one after the other, so that the width can still change when the height has reached its limit.
  const widened = limitToParent(box, resizedTo({ width, height: box.height }), area)
  return limitToParent(widened, resizedTo({ width: widened.width, height }), area)
}

/** Returns where a point of a rotated and scaled box is in its parent. */
function toParentPoint({ x, y, width, height }: Box, point: Point, { rotationInDegrees, scale }: BoxTransform) {
  const middle = { x: width / 2, y: height / 2 }
  const matrix = multiply(
    translation(x + middle.x, y + middle.y),
    rotation(rotationInDegrees),
    translation(-middle.x, -middle.y),
    scaling(scale),
  )
  return transform(matrix, point)
}

/** Tolerance for rounding errors in calculated positions, in pixels. */
const ROUNDING = 1e-6

/**
 * Changes a box as far as it stays within its parent. All edges are checked, since a rotated box moves while it grows.
 */
function limitToParent(from: Box, to: Box, { width, height }: Size): Box {
  const shareUpTo = (most: number, start: number, end: number) =>
    end > Math.max(most, start) + ROUNDING ? Math.max((most - start) / (end - start), 0) : 1
  const share = Math.min(
    shareUpTo(0, -from.x, -to.x),
    shareUpTo(0, -from.y, -to.y),
    shareUpTo(width, from.x + from.width, to.x + to.width),
    shareUpTo(height, from.y + from.height, to.y + to.height),
  )
  const between = (start: number, end: number) => start + (end - start) * share
  return {
    x: between(from.x, to.x),
    y: between(from.y, to.y),
    width: between(from.width, to.width),
    height: between(from.height, to.height),
  }
}
