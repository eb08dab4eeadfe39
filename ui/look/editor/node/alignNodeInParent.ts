import type { SceneNode } from '../../scene/sceneNode.ts'
import { NodeAlignment } from '../../values/kinds.ts'
import { pixelsToMatchingUnit } from '../../values/units.ts'

/** The field that an alignment sets, and how much of the free room lies before the box then. */
const PLACES = {
  [NodeAlignment.Top]: ['y', 0],
  [NodeAlignment.VerticalCenter]: ['y', 0.5],
  [NodeAlignment.Bottom]: ['y', 1],
  [NodeAlignment.Left]: ['x', 0],
  [NodeAlignment.HorizontalCenter]: ['x', 0.5],
  [NodeAlignment.Right]: ['x', 1],
} as const satisfies Record<NodeAlignment, ['x' | 'y', number]>

/** Inside the parent's padding, as both were placed last. */
export function alignNodeInParent({ display, lastWidth, lastHeight }: SceneNode, parent: SceneNode, to: NodeAlignment) {
  if (!display) return
  const [axis, share] = PLACES[to]
  const [length, room] = axis === 'x' ? [lastWidth, parent.lastContentWidth] : [lastHeight, parent.lastContentHeight]
  display[axis] = pixelsToMatchingUnit(display[axis], (room - length) * share, room)
}
