import type { SceneNode } from '../../scene/sceneNode.ts'
import type { ResizeHandle } from '../../values/kinds.ts'
import { type Point, transform } from '../../values/matrix.ts'
import type { Rendering } from '../context.ts'
import { usePointerGesture } from './pointerGesture.ts'
import { toDevicePoint, useBoxGesture } from './boxGesture.ts'
import { moveBox } from './moveBox.ts'
import { resizeBox, snapBox } from './resizeBox.ts'
import { Turning } from './turning.ts'

export function useNodeMoving(rendering: Rendering) {
  const { isDoingGesture, onPointerDown } = useBoxGesture(rendering, (box, surroundings) => way => ({
    ...box,
    ...moveBox(box, way, surroundings),
  }))
  return { isMoving: isDoingGesture, startMoving: onPointerDown }
}

export function useNodeResizing(rendering: Rendering) {
  const { isDoingGesture, onPointerDown } = useBoxGesture<[ResizeHandle]>(
    rendering,
    (box, surroundings, { transformations }, handle) => {
      const start = rendering.snappingGrid.value.usingGrid ? snapBox(box, surroundings) : box
      return way => resizeBox(start, handle, way, transformations, surroundings)
    },
  )
  return { isResizing: isDoingGesture, startResizing: onPointerDown }
}

export function useNodeRotating(rendering: Rendering) {
  let turning: { node: SceneNode; by: Turning } | null = null
  const { isDoingGesture, onPointerDown } = usePointerGesture<[SceneNode]>({
    onPointerDown(event, node) {
      const by = new Turning(
        middleOf(rendering, node),
        toDevicePoint(rendering, event),
        node.transformations.rotationInDegrees,
      )
      turning = { node, by }
    },
    onPointerMove(event) {
      if (!turning) return
      const { node, by } = turning
      const rotation = by.turnTo(toDevicePoint(rendering, event), event.shiftKey)
      rendering.change(node, () => node.setRotation(rotation))
    },
    onPointerUp() {
      turning = null
    },
  })
  return { isRotating: isDoingGesture, startRotating: onPointerDown }
}
/** Returns the center of a box, around which it is rotated, in device pixels. */
function middleOf({ getNode }: Rendering, { lastOffset, lastWidth, lastHeight, parentNodeId }: SceneNode): Point {
  const middle = { x: lastOffset.x + lastWidth / 2, y: lastOffset.y + lastHeight / 2 }
  return transform(getNode(parentNodeId, true).worldMatrix, middle)
}
