import { clamp } from '@vueuse/core'
import { SVGManipulator } from '../../scene/svgManipulator.ts'
import { type Coordinate, convertCoordinate, CoordinateSpace, pointerCoordinate } from '../../values/coordinates.ts'
import { mirrorPoint } from '../../values/geometry.ts'
import { inverse, type Point, transform } from '../../values/matrix.ts'
import { toParentContentPoint } from '../parentContentPoint.ts'
import type { Rendering } from '../context.ts'
import type { Manipulation, ManipulationSurface } from '../tools.ts'
import { isIntersectingTerminalPath, paintDrawPath } from './paintDrawPath.ts'

/** Maximum share of the distance between an end of a curve and its control point that the curve covers. */
const MAX_CURVE_SHARE = 4 / 9

const between = (start: Point, end: Point, share: number): Point => ({
  x: start.x + (end.x - start.x) * share,
  y: start.y + (end.y - start.y) * share,
})

/** Clicks add corners to a shape, dragging bends the line to the last one, and a click on the first one closes it. */
export function useDrawTool(rendering: Rendering, { requestFrame }: ManipulationSurface): Manipulation {
  const { camera, coordinateConversionContext, drawPath, lastPointerPosition, rootNode, snappingGrid } = rendering
  let isBending = false

  /**
   * Returns the nearest point in the look. A box can't have a negative position, and would be invisible beyond the
   * other edges.
   */
  function withinLook<Place extends Point>(point: Place): Place {
    const root = rootNode.value
    if (!root) return point
    const { lastLocalMatrix, lastContentOffsetX: left, lastContentOffsetY: top } = root
    const inRoot = transform(inverse(lastLocalMatrix), point)
    // The size of a shape's box is rounded to whole numbers. Rounded up, it would overflow.
    const x = clamp(inRoot.x, left, left + root.lastContentWidth - 0.5)
    const y = clamp(inRoot.y, top, top + root.lastContentHeight - 0.5)
    return x === inRoot.x && y === inRoot.y ? point : { ...point, ...transform(lastLocalMatrix, { x, y }) }
  }
  /** Limits a control point, which may itself be outside of the look, so that the curve stays inside. */
  const limitControlPoint = (controlPoint: Point, ends: readonly Point[]) =>
    ends.reduce((limited, end) => {
      const farthest = between(end, limited, MAX_CURVE_SHARE)
      const nearest = withinLook(farthest)
      return nearest === farthest ? limited : between(end, nearest, 1 / MAX_CURVE_SHARE)
    }, controlPoint)
  const coordinateOf = (event: PointerEvent): Coordinate =>
    withinLook(
      snappingGrid.value.snapPointToGrid(
        convertCoordinate(coordinateConversionContext, pointerCoordinate(event), CoordinateSpace.Canvas),
      ),
    )
  return {
    press(event) {
      const coordinate = coordinateOf(event)
      lastPointerPosition.value = coordinate
      const root = rootNode.value
      if (root && isIntersectingTerminalPath(coordinate, drawPath.terminalPoint)) {
        const isLine = drawPath.pointEntries.length === 2 && !drawPath.pointEntries[1]!.inPoint
        const path = drawPath.finishPath(({ x, y }) =>
          toParentContentPoint(coordinateConversionContext, root, { coordinateSpace: CoordinateSpace.Canvas, x, y }),
        )
        const { width, height } = new SVGManipulator(path).bounds()
        // A straight line would create a box that can't be seen, clicked or deleted.
        if (!isLine && width && height) rendering.addNode(root.nodeId, coordinate, undefined, path)
        return false
      }
      drawPath.addPoint({ x: coordinate.x, y: coordinate.y })
      drawPath.updatePreviewPath()
      isBending = true
      return false
    },
    /** Returns true while a line is being bent. */
    move(event) {
      requestFrame()
      const { x, y, coordinateSpace } = coordinateOf(event)
      const last = drawPath.pointEntries.at(-1)?.point
      // The button may have been released outside of the canvas.
      isBending &&= (event.buttons & 1) === 1
      if (isBending && last) {
        const isBack = x === last.x && y === last.y
        const ends = drawPath.pointEntries.slice(-2).map(({ point }) => point)
        drawPath.updatePoint(-1, { inPoint: isBack ? undefined : limitControlPoint(mirrorPoint({ x, y }, last), ends) })
        drawPath.updatePreviewPath()
        return true
      }
      lastPointerPosition.value = { x, y, coordinateSpace }
      if (last) drawPath.previewPathWithPoint({ x, y })
      return false
    },
    release() {
      isBending = false
    },
    paint(context) {
      const pointer = lastPointerPosition.value
      if (!pointer) return
      const bent = isBending ? drawPath.pointEntries.at(-1) : undefined
      paintDrawPath(context, { drawPath, pointer, bent, zoom: camera.value.zoom }, rendering.themingContext.value)
    },
  }
}
