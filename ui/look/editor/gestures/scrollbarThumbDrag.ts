import type { Hit } from '../../scene/hitTest.ts'
import { thumbOf } from '../../scene/inputs/scrollbars.ts'
import type { SceneNode } from '../../scene/sceneNode.ts'
import { convertCoordinate, CoordinateSpace, pointerCoordinate } from '../../values/coordinates.ts'
import { inverse, transform } from '../../values/matrix.ts'
import type { Rendering } from '../context.ts'

interface ScrollbarThumbDrag {
  axis: 'vertical' | 'horizontal'
  node: SceneNode
  contentLength: number
  totalChildrenLength: number
  trackLength: number
  thumbLength: number
  startPointerValue: number
  startScrollValue: number
}

export function useScrollbarThumbDrag({
  coordinateConversionContext,
  markNeedsRender,
}: Pick<Rendering, 'coordinateConversionContext' | 'markNeedsRender'>) {
  let drag: ScrollbarThumbDrag | null = null

  /** Returns the position of the pointer along the axis of the box, which may be rotated. */
  function pointerValue(event: PointerEvent, node: SceneNode, axis: ScrollbarThumbDrag['axis']) {
    const { x, y } = convertCoordinate(coordinateConversionContext, pointerCoordinate(event), CoordinateSpace.Container)
    const point = transform(inverse(node.worldMatrix), { x: x * devicePixelRatio, y: y * devicePixelRatio })
    return axis === 'vertical' ? point.y : point.x
  }
  return {
    /** Returns whether the pointer has grabbed a thumb. */
    startThumbDrag(event: PointerEvent, hit: Hit | null) {
      drag = null
      if (!hit?.scrollbarHitTarget) return false
      const { node } = hit
      const isVertical = hit.scrollbarHitTarget.kind === 'vertical-thumb'
      const axis = isVertical ? 'vertical' : 'horizontal'
      const contentLength = isVertical ? node.lastContentHeight : node.lastContentWidth
      const totalChildrenLength = isVertical ? node.totalChildrenHeight : node.totalChildrenWidth
      const trackLength = isVertical ? node.scrollport.height : node.scrollport.width
      drag = {
        axis,
        node,
        contentLength,
        totalChildrenLength,
        trackLength,
        thumbLength: thumbOf(trackLength, contentLength, totalChildrenLength, 0).length,
        startPointerValue: pointerValue(event, node, axis),
        startScrollValue: isVertical ? node.scrollY : node.scrollX,
      }
      return true
    },
    dragThumb(event: PointerEvent) {
      if (!drag) return
      const { axis, node, startPointerValue, startScrollValue } = drag
      const hidden = drag.totalChildrenLength - drag.contentLength
      const freeTrack = drag.trackLength - drag.thumbLength
      const moved = pointerValue(event, node, axis) - startPointerValue
      const scroll = startScrollValue + (freeTrack > 0 ? (moved * hidden) / freeTrack : 0)
      if (axis === 'vertical') node.scrollTo(node.scrollX, scroll)
      else node.scrollTo(scroll, node.scrollY)
      markNeedsRender()
    },
    endThumbDrag() {
      drag = null
    },
  }
}
