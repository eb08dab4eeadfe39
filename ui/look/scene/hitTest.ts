import type { InputState } from '../values/inputState.ts'
import { inverse, type Point, transform } from '../values/matrix.ts'
import type { SceneGraph } from './sceneGraph.ts'
import type { SceneNode } from './sceneNode.ts'

/** What lies under a point. */
export interface Hit {
  node: SceneNode
  input: InputState | null
  scrollbarHitTarget?: { kind: 'vertical-thumb' | 'horizontal-thumb' }
  selectHitTarget?: { kind: 'trigger' } | { kind: 'option'; value: string }
}

/** The point is in device pixels. */
export function hitTest(graph: SceneGraph, context: CanvasRenderingContext2D, point: Point): Hit | null {
  const root = graph.nodeMap.get(graph.root ?? '')
  return root ? hitNode(graph, context, root, point) : null
}

function hitNode(graph: SceneGraph, context: CanvasRenderingContext2D, node: SceneNode, point: Point): Hit | null {
  for (const child of node.getChildNodes(graph)) {
    const hit = hitNode(graph, context, child, point)
    if (hit) return hit
  }
  const { x, y } = transform(inverse(node.worldMatrix), point)
  return x >= 0 && y >= 0 && x <= node.lastWidth && y <= node.lastHeight ? { node, input: null } : null
}
