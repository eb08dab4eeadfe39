import { shallowRef } from 'vue'
import type { Hit } from '../../scene/hitTest.ts'
import type { SceneNode } from '../../scene/sceneNode.ts'
import type { Point } from '../../values/matrix.ts'
import type { Rendering } from '../context.ts'
import { isDescendantOf } from '../dragActions.ts'
import { toDevicePoint } from './boxGesture.ts'

interface Drag {
  draggingNode: SceneNode
  start: Point
  /** Movement of the pointer since the start, in device pixels. */
  delta: Point
  /** The box under the pointer, into which the dragged one would be dropped. */
  dropTargetNode: SceneNode | null
}

/** Tracks a drag with the Interact tool. Doesn't handle the drop itself. */
export function useNodeDrag(rendering: Rendering) {
  const drag = shallowRef<Drag | null>(null)
  return {
    drag,
    startDrag(draggingNode: SceneNode, event: PointerEvent) {
      drag.value = { draggingNode, start: toDevicePoint(rendering, event), delta: { x: 0, y: 0 }, dropTargetNode: null }
    },
    updateDrag(event: PointerEvent, hit: Hit | null) {
      if (!drag.value) return
      const { draggingNode, start } = drag.value
      const { x, y } = toDevicePoint(rendering, event)
      const isTarget = hit && hit.node !== draggingNode && !isDescendantOf(rendering, hit.node, draggingNode)
      drag.value = {
        draggingNode,
        start,
        delta: { x: x - start.x, y: y - start.y },
        dropTargetNode: isTarget ? hit.node : null,
      }
    },
    endDrag() {
      drag.value = null
    },
  }
}
