import type { SceneNode } from '../../scene/sceneNode.ts'
import { convertCoordinate, CoordinateSpace, pointerCoordinate } from '../../values/coordinates.ts'
import type { Point } from '../../values/matrix.ts'
import { percentage, pixelsToMatchingUnit } from '../../values/units.ts'
import { toParentContentPoint } from '../parentContentPoint.ts'
import type { Rendering } from '../context.ts'
import { usePointerGesture } from './pointerGesture.ts'
import type { Box } from './resizeBox.ts'
import { type PlacementArea, placementAreaIn } from './placementArea.ts'

/** Returns the position of the pointer on the canvases, in device pixels. */
export function toDevicePoint({ coordinateConversionContext }: Rendering, event: MouseEvent): Point {
  const { x, y } = convertCoordinate(coordinateConversionContext, pointerCoordinate(event), CoordinateSpace.Container)
  return { x: x * devicePixelRatio, y: y * devicePixelRatio }
}

/**
 * The position and size of a box, each with the side of the parent's content that percentages refer to, and with the
 * minimum percentage. Rounded to 0 % of a wide parent, a box would have no size and couldn't be clicked again.
 */
const FIELDS = [
  ['x', 'width', 0],
  ['y', 'height', 0],
  ['width', 'width', 1],
  ['height', 'height', 1],
] as const
const SIZES = FIELDS.slice(2)

/**
 * Handles a gesture that changes the position or size of a box. The pointer is tracked in the coordinates of the
 * parent's content, so that the parent's rotation, zoom and scroll position don't matter, even if they change during
 * the gesture.
 */
export function useBoxGesture<Given extends unknown[]>(
  rendering: Rendering,
  /** Returns a function that calculates the new box from the movement of the pointer. */
  begin: (box: Box, area: PlacementArea, node: SceneNode, ...given: Given) => (delta: Point) => Box,
) {
  let follow: ((event: PointerEvent) => void) | null = null

  return usePointerGesture<[node: SceneNode, parent: SceneNode | null, ...Given]>({
    onPointerDown(event, node, parent, ...given) {
      const { display } = node
      if (!parent || !display) return false
      const pointOf = (at: PointerEvent) =>
        toParentContentPoint(rendering.coordinateConversionContext, parent, pointerCoordinate(at))
      const content = () => ({ width: parent.lastContentWidth, height: parent.lastContentHeight })
      // In a grid, the position of a box is that of its cell, and its size includes the margins.
      const cell = parent.childConstraints.slots?.[parent.children.indexOf(node.nodeId)]
      const { x, y } = cell ?? node.getOffset(content())
      let box: Box = { x, y, width: node.lastWidth, height: node.lastHeight }
      const { width, height } = cell ?? box
      const margins: Box = { x: 0, y: 0, width: width - box.width, height: height - box.height }

      const grid = rendering.snappingGrid.value
      const area = placementAreaIn(parent, parent.getParentRootOffset(rendering.sceneGraph), grid)
      area.width -= margins.width
      area.height -= margins.height
      const boxAfter = begin(box, area, node, ...given)
      const start = pointOf(event)
      follow = at => {
        const { x, y } = pointOf(at)
        const next = boxAfter({ x: x - start.x, y: y - start.y })
        const changed = (cell ? SIZES : FIELDS).filter(([field]) => next[field] !== box[field])
        box = next
        if (!changed.length) return
        const references = content()
        rendering.change(node, () => {
          for (const [field, reference, least] of changed) {
            const unit = pixelsToMatchingUnit(display[field], next[field] + margins[field], references[reference])
            display[field] = unit.value.value < least ? percentage(least) : unit
          }
        })
      }
      if (grid.usingGrid) follow(event)
    },
    onPointerMove: event => follow?.(event),
    onPointerUp() {
      follow = null
    },
  })
}
