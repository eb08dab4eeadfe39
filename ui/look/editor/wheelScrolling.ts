import { pointerCoordinate } from '../values/coordinates.ts'
import { ToolMode } from '../values/kinds.ts'
import type { Rendering } from './context.ts'
import { useWheelZoom } from './wheelZoom.ts'

/** The wheel scrolls the nearest box that can scroll under the pointer, or else zooms. */
export function useWheelScrolling(rendering: Rendering) {
  const { canvas, getNode, hitTest, markNeedsRender, toolMode } = rendering
  const { onWheel: zoom } = useWheelZoom(rendering)

  /** Looked up anew: over a selected box none counts as hovered. */
  function findScrollable(event: WheelEvent) {
    const context = canvas.value?.getContext('2d')
    if (!context || toolMode.value === ToolMode.Move || toolMode.value === ToolMode.Draw) return null
    let node = hitTest(context, pointerCoordinate(event))?.node ?? null
    while (node && !node.hasVerticalScroll && !node.hasHorizontalScroll) node = getNode(node.parentNodeId)
    return node
  }
  return {
    onWheel(event: WheelEvent) {
      event.preventDefault()
      const node = findScrollable(event)
      if (!node) return zoom(event)
      node.scrollBy(event.deltaX, event.deltaY)
      markNeedsRender()
    },
  }
}
