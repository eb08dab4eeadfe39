import type { SceneGraph } from '../../scene/sceneGraph.ts'
import type { SceneNode } from '../../scene/sceneNode.ts'
import { NodeAlignment } from '../../values/kinds.ts'
import { pixelsToMatchingUnit } from '../../values/units.ts'

/** The field that an alignment sets, and the share of the free space that is before the box. */
const PLACES = {
  [NodeAlignment.Top]: ['y', 0],
  [NodeAlignment.VerticalCenter]: ['y', 0.5],
  [NodeAlignment.Bottom]: ['y', 1],
  [NodeAlignment.Left]: ['x', 0],
  [NodeAlignment.HorizontalCenter]: ['x', 0.5],
  [NodeAlignment.Right]: ['x', 1],
} as const satisfies Record<NodeAlignment, ['x' | 'y', number]>

const AXES = {
  x: { length: 'lastWidth', available: 'lastContentWidth', scroll: 'scrollX' },
  y: { length: 'lastHeight', available: 'lastContentHeight', scroll: 'scrollY' },
} as const

/**
 * Moves a box to an edge or the center of its parent's content. With `graph`, this is the visible part of a scrolled
 * parent.
 */
export function alignNodeInParent(node: SceneNode, parent: SceneNode, to: NodeAlignment, graph?: SceneGraph) {
  const { display } = node
  if (!display) return
  const [axis, share] = PLACES[to]
  const fields = AXES[axis]
  const [length, available] = [node[fields.length], parent[fields.available]]
  const offset = Math.max(available - length, 0) * share
  let scroll = graph ? parent[fields.scroll] : 0
  // If the box was beyond all others, moving it reduces the distance that the parent can scroll.
  if (graph && offset + length < available) {
    const content = { width: parent.lastContentWidth, height: parent.lastContentHeight }
    const others = parent.getChildNodes(graph).filter(child => child !== node)
    const ends = others.map(it => it.getOffset(content)[axis] + it[fields.length])
    scroll = Math.min(scroll, Math.max(...ends, available) - available)
  }
  display[axis] = pixelsToMatchingUnit(display[axis], scroll + offset, available)
}
