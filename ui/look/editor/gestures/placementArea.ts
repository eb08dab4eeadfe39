import type { SceneNode } from '../../scene/sceneNode.ts'
import type { Size } from '../../scene/view.ts'
import type { Point } from '../../values/matrix.ts'
import type { SnappingGrid } from '../../values/snappingGrid.ts'

/** The area in which a box can be placed in its parent, and the grid that it snaps to. */
export interface PlacementArea extends Size {
  snap(point: Point): Point
}

/**
 * Returns the area for boxes in a parent, including what it can scroll to. All boxes of a look share one grid, which
 * starts at the root. `offset` is the distance between the root and the parent.
 */
export function placementAreaIn(parent: SceneNode, offset: Point, grid: SnappingGrid): PlacementArea {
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
