import type { SceneNode } from '../../scene/sceneNode.ts'
import type { ResizeHandle } from '../../values/kinds.ts'
import { type Point, transform } from '../../values/matrix.ts'
import type { Rendering } from '../context.ts'
import { usePointerGesture } from './pointerGesture.ts'
import { toDevicePoint, useBoxGesture } from './boxGesture.ts'
import { moveBox } from './moveBox.ts'
import { resizeBox, snapBox } from './resizeBox.ts'
import { RotationTracker } from './rotationTracker.ts'

export function useNodeMoving(rendering: Rendering) {
  const { isDoingGesture, onPointerDown } = useBoxGesture(rendering, (box, area) => delta => ({
    ...box,
    ...moveBox(box, delta, area),
  }))
  return { isMoving: isDoingGesture, startMoving: onPointerDown }
}

export function useNodeResizing(rendering: Rendering) {
  const { isDoingGesture, onPointerDown } = useBoxGesture<[ResizeHandle]>(
    rendering,
    (box, area, { transformations }, handle) => {
      const start = rendering.snappingGrid.value.usingGrid ? snapBox(box, area) : box
      return delta => resizeBox(start, handle, delta, transformations, area)
    },
  )
  return { isResizing: isDoingGesture, startResizing: onPointerDown }
}

export function useNodeRotating(rendering: Rendering) {
  let rotated: { node: SceneNode; tracker: RotationTracker } | null = null
  const { isDoingGesture, onPointerDown } = usePointerGesture<[SceneNode]>({
    onPointerDown(event, node) {
      const tracker = new RotationTracker(
        middleOf(rendering, node),
        toDevicePoint(rendering, event),
        node.transformations.rotationInDegrees,
      )
      rotated = { node, tracker }
    },
    onPointerMove(event) {
      if (!rotated) return
      const { node, tracker } = rotated
      const rotation = tracker.update(toDevicePoint(rendering, event), event.shiftKey)
      rendering.change(node, () => node.setRotation(rotation))
    },
    onPointerUp() {
      rotated = null
    },
  })
  return { isRotating: isDoingGesture, startRotating: onPointerDown }
}
/** Returns the center of a box, around which it is rotated, in device pixels. */
function middleOf({ getNode }: Rendering, { lastOffset, lastWidth, lastHeight, parentNodeId }: SceneNode): Point {
  const middle = { x: lastOffset.x + lastWidth / 2, y: lastOffset.y + lastHeight / 2 }
  return transform(getNode(parentNodeId, true).worldMatrix, middle)
}
