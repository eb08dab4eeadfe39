import { pointerToContentPoint } from '../scene/inputs/contentSpace.ts'
import type { SceneNode } from '../scene/sceneNode.ts'
import {
  type Coordinate,
  type CoordinateConversionContext,
  convertCoordinate,
  CoordinateSpace,
} from '../values/coordinates.ts'
import type { Point } from '../values/matrix.ts'

/** Converts a point to the coordinates that `x` and `y` of a box's children use. */
export function toParentContentPoint(
  context: CoordinateConversionContext,
  parent: SceneNode,
  position: Coordinate,
): Point {
  const { x, y } = pointerToContentPoint(parent, convertCoordinate(context, position, CoordinateSpace.Container))
  return { x: x + parent.scrollX, y: y + parent.scrollY }
}
