import type { SceneNode } from '../../scene/sceneNode.ts'
import type { Size } from '../../scene/view.ts'
import type { Point } from '../../values/matrix.ts'
import type { SnappingGrid } from '../../values/snappingGrid.ts'

/** Where a box may go in its parent, and what it lines up with there. */
export interface Surroundings extends Size {
  snap(point: Point): Point
}

/**
 * What can be scrolled to is room as well. The grid is one for all boxes of a look: it starts at the root, from which
 * the parent stands away by the offset.
 */
export function surroundingsIn(parent: SceneNode, offset: Point, grid: SnappingGrid): Surroundings {
  return {
    width: Math.max(parent.lastContentWidth, parent.totalChildrenWidth),
    height: Math.max(parent.lastContentHeight, parent.totalChildrenHeight),
    snap(point) {
      if (!grid.usingGrid) return point
      const { x, y } = grid.snapPointToGrid({ x: point.x + offset.x, y: point.y + offset.y })
      return { x: x - offset.x, y: y - offset.y }
    },
  }
}
