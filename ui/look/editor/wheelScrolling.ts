import type { SceneNode } from '../scene/sceneNode.ts'
import { pointerCoordinate } from '../values/coordinates.ts'
import type { Rendering } from './context.ts'
import { useWheelZoom } from './wheelZoom.ts'

const isSideways = ({ deltaX, deltaY }: WheelEvent) => Math.abs(deltaX) > Math.abs(deltaY)

/** The wheel scrolls the nearest box under the pointer that can go its way, or else zooms. */
export function useWheelScrolling(rendering: Rendering) {
  const { canvas, getNode, hitTest, markNeedsRender, tool } = rendering
  const { onWheel: zoom } = useWheelZoom(rendering)

  /** Looked up anew: over a selected box none counts as hovered. */
  function boxesUnder(event: WheelEvent) {
    const context = canvas.value?.getContext('2d')
    const boxes: SceneNode[] = []
    if (!context || !tool.value.findsBoxes) return boxes
    let node = hitTest(context, pointerCoordinate(event))?.node ?? null
    for (; node; node = getNode(node.parentNodeId)) boxes.push(node)
    return boxes
  }
  function scroll(node: SceneNode, { deltaX, deltaY }: WheelEvent) {
    const { scrollX, scrollY } = node
    node.scrollBy(deltaX, deltaY)
    return node.scrollX !== scrollX || node.scrollY !== scrollY
  }
  return {
    onWheel(event: WheelEvent) {
      event.preventDefault()
      const scrolling = boxesUnder(event).filter(node =>
        isSideways(event) ? node.hasHorizontalScroll : node.hasVerticalScroll,
      )
      // At the end of all of them nothing happens: who turns on there doesn't want the look to shrink.
      if (!scrolling.length) zoom(event)
      else if (scrolling.some(node => scroll(node, event))) markNeedsRender()
    },
  }
}
