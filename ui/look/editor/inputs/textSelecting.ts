import type { Ref } from 'vue'
import type { Hit } from '../../scene/hitTest.ts'
import type { SceneNode } from '../../scene/sceneNode.ts'
import { convertCoordinate, CoordinateSpace, pointerCoordinate } from '../../values/coordinates.ts'
import type { Rendering } from '../context.ts'
import { caretIndexAt, putCaret } from './clickInput.ts'

/** Selects text in a field on the canvas from where the pointer went down to where it is. */
export function useTextSelecting(
  { containerRef, coordinateConversionContext }: Pick<Rendering, 'containerRef' | 'coordinateConversionContext'>,
  context: Readonly<Ref<CanvasRenderingContext2D | null>>,
) {
  let selection: { node: SceneNode; from: number } | null = null
  let hasSelected = false
  const indexAt = (event: PointerEvent, node: SceneNode) => {
    const point = convertCoordinate(coordinateConversionContext, pointerCoordinate(event), CoordinateSpace.Container)
    return context.value && node.inputState && caretIndexAt(context.value, node, node.inputState, point)
  }
  return {
    startSelecting(event: PointerEvent, hit: Hit | null) {
      hasSelected = false
      const from = hit?.input && !hit.input.disabled ? indexAt(event, hit.node) : null
      selection = from === null ? null : { node: hit!.node, from }
    },
    /** Whether the drag selects text: it does from the second character on, also when it comes back. */
    dragSelection(event: PointerEvent) {
      if (!selection) return false
      const { node, from } = selection
      const to = indexAt(event, node)
      if (to === null || (to === from && !hasSelected)) return false
      if (!hasSelected) containerRef.value?.setPointerCapture(event.pointerId)
      hasSelected = true
      putCaret(node, to, from)
      return true
    },
    endSelecting() {
      selection = null
    },
  }
}
