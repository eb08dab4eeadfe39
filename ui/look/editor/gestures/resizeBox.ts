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
import type { Surroundings } from './surroundings.ts'

/** As its fields say: before it is turned. */
export interface Box extends Point, Size {}
/** A box is turned about its middle and scaled from its corner. */
export interface Turn {
  rotationInDegrees: number
  scale: number
}

type Side = -1 | 0 | 1
/** The edges that each handle takes along; -1 is the left or the top one. */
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

/** Has all four edges line up with the grid. */
export function snapBox(box: Box, { width, height, snap }: Surroundings): Box {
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

/** The pointer's way is that through the parent. The edge across from the handle stays where it is seen. */
export function resizeBox(
  box: Box,
  handle: ResizeHandle,
  wayInParent: Point,
  turn: Turn,
  surroundings: Surroundings,
): Box {
  const [sideX, sideY] = HANDLE_SIDES[handle]
  const way = transformDelta(inverse(multiply(rotation(turn.rotationInDegrees), scaling(turn.scale))), wayInParent)
  const far = { x: box.x + box.width, y: box.y + box.height }
  const movedNear = surroundings.snap({ x: box.x + way.x, y: box.y + way.y })
  const movedFar = surroundings.snap({ x: far.x + way.x, y: far.y + way.y })
  const lengthOf = (side: Side, length: number, moved: { near: number; far: number }) =>
    side ? Math.max(side < 0 ? moved.near : moved.far, MIN_NODE_SIZE) : length
  const width = lengthOf(sideX, box.width, { near: far.x - movedNear.x, far: movedFar.x - box.x })
  const height = lengthOf(sideY, box.height, { near: far.y - movedNear.y, far: movedFar.y - box.y })

  const heldPoint = (size: Size) => ({ x: sideX < 0 ? size.width : 0, y: sideY < 0 ? size.height : 0 })
  const held = seenAt(box, heldPoint(box), turn)
  function resizedTo(size: Size): Box {
    const moved = seenAt({ ...box, ...size }, heldPoint(size), turn)
    return { x: box.x + held.x - moved.x, y: box.y + held.y - moved.y, ...size }
  }
  // One after the other: a height that finds no more room shouldn't stop the width.
  const widened = asFarAsPossible(box, resizedTo({ width, height: box.height }), surroundings)
  return asFarAsPossible(widened, resizedTo({ width: widened.width, height }), surroundings)
}

/** Where a point of the box is seen in the parent. */
function seenAt({ x, y, width, height }: Box, point: Point, { rotationInDegrees, scale }: Turn) {
  const middle = { x: width / 2, y: height / 2 }
  const matrix = multiply(
    translation(x + middle.x, y + middle.y),
    rotation(rotationInDegrees),
    translation(-middle.x, -middle.y),
    scaling(scale),
  )
  return transform(matrix, point)
}

/** Less than this is no way at all: calculated places are never quite exact. */
const ROUNDING = 1e-6

/** A box that is turned moves while it grows, so that it can reach any edge of the parent. */
function asFarAsPossible(from: Box, to: Box, { width, height }: Size): Box {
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
