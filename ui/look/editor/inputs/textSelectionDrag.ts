import { useIntervalFn } from '@vueuse/core'
import type { Ref } from 'vue'
import type { Hit } from '../../scene/hitTest.ts'
import type { SceneNode } from '../../scene/sceneNode.ts'
import { convertCoordinate, CoordinateSpace, pointerCoordinate } from '../../values/coordinates.ts'
import type { Rendering } from '../context.ts'
import { caretIndexAt, putCaret } from './clickInput.ts'

/** Selects text in a field on the canvas while the pointer is dragged. */
export function useTextSelectionDrag(
  { containerRef, coordinateConversionContext }: Pick<Rendering, 'containerRef' | 'coordinateConversionContext'>,
  context: Readonly<Ref<CanvasRenderingContext2D | null>>,
) {
  let selection: { node: SceneNode; from: number } | null = null
  let hasSelected = false
  let lastEvent: PointerEvent
  const indexAt = (event: PointerEvent, node: SceneNode) => {
    const point = convertCoordinate(coordinateConversionContext, pointerCoordinate(event), CoordinateSpace.Container)
    return context.value && node.inputState && caretIndexAt(context.value, node, node.inputState, point)
  }
  function extend() {
    const to = selection && indexAt(lastEvent, selection.node)
    if (!selection || to === null || (to === selection.from && !hasSelected)) return
    if (!hasSelected) containerRef.value?.setPointerCapture(lastEvent.pointerId)
    hasSelected = true
    putCaret(selection.node, to, selection.from)
  }
  // Keep scrolling the text while the pointer rests beside the field.
  const { pause, resume } = useIntervalFn(extend, 50, { immediate: false })
  return {
    startSelecting(event: PointerEvent, hit: Hit | null) {
      hasSelected = false
      const from = hit?.input && !hit.input.disabled ? indexAt(event, hit.node) : null
      selection = from === null ? null : { node: hit!.node, from }
    },
    /** Returns whether the drag selects text: from the moment it reaches another character, even if it returns. */
    dragSelection(event: PointerEvent) {
      if (!selection) return false
      lastEvent = event
      extend()
      resume()
      return hasSelected
    },
    endSelecting() {
      pause()
      selection = null
    },
  }
}
