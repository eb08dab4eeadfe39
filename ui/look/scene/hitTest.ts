import { type InputState, optionKeyAt } from '../values/inputState.ts'
import { inverse, type Point, transform } from '../values/matrix.ts'
import { openSelectsOf, selectPathsOf } from './inputs/select.ts'
import type { SceneGraph } from './sceneGraph.ts'
import type { SceneNode } from './sceneNode.ts'
import type { Size } from './view.ts'

/** The topmost node at a point, and which part of it was hit. */
export interface Hit {
  node: SceneNode
  input: InputState | null
  scrollbarHitTarget?: { kind: 'vertical-thumb' | 'horizontal-thumb' }
  selectHitTarget?: { kind: 'trigger' | 'label' } | { kind: 'option'; value: string; index?: number }
}
type IsIn = (path: Path2D | null, point: Point) => boolean

/** Returns the topmost node at a point, given in device pixels. */
export function hitTest(graph: SceneGraph, context: CanvasRenderingContext2D, point: Point): Hit | null {
  const root = graph.nodeMap.get(graph.root ?? '')
  if (!root) return null
  context.save()
  context.resetTransform()
  const isIn: IsIn = (path, { x, y }) => path !== null && context.isPointInPath(path, x, y)
  const hit = hitOpenList(graph, point, isIn) ?? hitNode(graph, root, point, isIn)
  context.restore()
  return hit
}

const isWithin = ({ width, height }: Size, { x, y }: Point) => x >= 0 && y >= 0 && x < width && y < height

function hitNode(graph: SceneGraph, node: SceneNode, devicePoint: Point, isIn: IsIn): Hit | null {
  const point = transform(inverse(node.worldMatrix), devicePoint)
  if (isWithin(node.scrollport, point))
    for (const child of node.getChildNodes(graph).reverse()) {
      const hit = hitNode(graph, child, devicePoint, isIn)
      if (hit) return hit
    }
  // Paths are created for each test, so create them only if the point is inside the box.
  const isInBox = isWithin({ width: node.lastWidth, height: node.lastHeight }, point)
  if (isInBox && (node.hasVerticalScroll || node.hasHorizontalScroll)) {
    const { verticalThumb, horizontalThumb } = node.scrollbarPaths
    if (isIn(verticalThumb, point)) return { node, input: null, scrollbarHitTarget: { kind: 'vertical-thumb' } }
    if (isIn(horizontalThumb, point)) return { node, input: null, scrollbarHitTarget: { kind: 'horizontal-thumb' } }
  }
  const hit = node.inputState && hitInput(node, node.inputState, point, isIn)
  if (hit) return hit
  return isInBox && isIn(node.path, point) ? { node, input: null } : null
}

const toContent = ({ lastContentOffsetX, lastContentOffsetY }: SceneNode, { x, y }: Point): Point => ({
  x: x - lastContentOffsetX,
  y: y - lastContentOffsetY,
})

function hitInput(node: SceneNode, input: InputState, point: Point, isIn: IsIn): Hit | null {
  const paths = node.inputPath
  const inContent = toContent(node, point)
  if (!paths || paths instanceof Path2D) return isIn(paths, inContent) ? { node, input } : null
  return isIn(paths.triggerPath, inContent) ? { node, input, selectHitTarget: { kind: 'trigger' } } : null
}

function hitOpenList(graph: SceneGraph, devicePoint: Point, isIn: IsIn): Hit | null {
  for (const node of openSelectsOf(graph).reverse()) {
    const { listPath, optionPaths } = selectPathsOf(node, node.inputState)
    const point = toContent(node, transform(inverse(node.worldMatrix), devicePoint))
    if (!isIn(listPath, point)) continue
    const hitIndex = [...optionPaths.keys()].findIndex(path => isIn(path, point))
    const [value, index] = optionKeyAt([...optionPaths.values()], hitIndex)
    const selectHitTarget = hitIndex < 0 ? { kind: 'label' as const } : { kind: 'option' as const, value, index }
    return { node, input: node.inputState, selectHitTarget }
  }
  return null
}
