import { pointerCoordinate } from '../values/coordinates.ts'
import type { Rendering } from './context.ts'
import { useWheelZoom } from './wheelZoom.ts'

/** The wheel scrolls the nearest box under the pointer that has something to scroll its way, or else zooms. */
export function useWheelScrolling(rendering: Rendering) {
  const { canvas, getNode, hitTest, markNeedsRender, tool } = rendering
  const { onWheel: zoom } = useWheelZoom(rendering)

  /** Looked up anew: over a selected box none counts as hovered. */
  function findScrollable(event: WheelEvent) {
    const context = canvas.value?.getContext('2d')
    if (!context || !tool.value.findsBoxes) return null
    let node = hitTest(context, pointerCoordinate(event))?.node ?? null
    while (node && !(node.hasVerticalScroll && event.deltaY) && !(node.hasHorizontalScroll && event.deltaX))
      node = getNode(node.parentNodeId)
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
