import type { InputState } from '../values/inputState.ts'
import { inverse, type Point, transform } from '../values/matrix.ts'
import type { SceneGraph } from './sceneGraph.ts'
import type { SceneNode } from './sceneNode.ts'

/** What lies under a point. */
export interface Hit {
  node: SceneNode
  input: InputState | null
  scrollbarHitTarget?: { kind: 'vertical-thumb' | 'horizontal-thumb' }
  selectHitTarget?: { kind: 'trigger' } | { kind: 'option'; index: number }
}
type IsIn = (path: Path2D | null, point: Point) => boolean

/** The point is in device pixels. */
export function hitTest(graph: SceneGraph, context: CanvasRenderingContext2D, point: Point): Hit | null {
  const root = graph.nodeMap.get(graph.root ?? '')
  if (!root) return null
  context.save()
  context.resetTransform()
  const hit = hitNode(graph, root, point, (path, { x, y }) => path !== null && context.isPointInPath(path, x, y))
  context.restore()
  return hit
}

/** Of boxes side by side the first counts, though later ones are painted over it; none is cut off by its parent. */
function hitNode(graph: SceneGraph, node: SceneNode, devicePoint: Point, isIn: IsIn): Hit | null {
  const point = transform(inverse(node.worldMatrix), devicePoint)
  // Paths are made anew for each test, so only where one can be hit
  const isWithin = point.x >= 0 && point.y >= 0 && point.x <= node.lastWidth && point.y <= node.lastHeight
  if (isWithin && (node.hasVerticalScroll || node.hasHorizontalScroll)) {
    const { verticalThumb, horizontalThumb } = node.scrollbarPaths
    if (isIn(verticalThumb, point)) return { node, input: null, scrollbarHitTarget: { kind: 'vertical-thumb' } }
    if (isIn(horizontalThumb, point)) return { node, input: null, scrollbarHitTarget: { kind: 'horizontal-thumb' } }
  }
  for (const child of node.getChildNodes(graph)) {
    const hit = hitNode(graph, child, devicePoint, isIn)
    if (hit) return hit
  }
  const hit = node.inputState && hitInput(node, node.inputState, point, isIn)
  if (hit) return hit
  return isWithin && isIn(node.path, point) ? { node, input: null } : null
}

function hitInput(node: SceneNode, input: InputState, { x, y }: Point, isIn: IsIn): Hit | null {
  const point = { x: x - node.lastContentOffsetX, y: y - node.lastContentOffsetY }
  const paths = node.inputPath
  if (!paths || paths instanceof Path2D) return isIn(paths, point) ? { node, input } : null
  if (isIn(paths.triggerPath, point)) return { node, input, selectHitTarget: { kind: 'trigger' } }
  for (const [index, path] of paths.optionPaths.entries())
    if (isIn(path, point)) return { node, input, selectHitTarget: { kind: 'option', index } }
  return null
}
