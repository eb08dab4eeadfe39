import { unitToPixels } from '../values/units.ts'
import { type Matrix, multiply, rotation, scaling, translation } from '../values/matrix.ts'
import type { SceneGraph } from './sceneGraph.ts'
import type { SceneNode } from './sceneNode.ts'
import type { View } from './view.ts'

/** Works out where every box stands. */
export function place(graph: SceneGraph, { pixelRatio, camera, width, height }: View) {
  const root = graph.nodeMap.get(graph.root ?? '')
  if (root) placeNode(graph, root, { width, height }, multiply(scaling(pixelRatio), camera))
}

function placeNode(graph: SceneGraph, node: SceneNode, parent: { width: number; height: number }, outer: Matrix) {
  const { x, y, width, height, transform } = node.display ?? {}
  const [w, h] = [width ? unitToPixels(width, parent.width) : 0, height ? unitToPixels(height, parent.height) : 0]
  node.lastParentSize = parent
  node.lastOffset = { x: x ? unitToPixels(x, parent.width) : 0, y: y ? unitToPixels(y, parent.height) : 0 }
  node.lastWidth = node.lastContentWidth = w
  node.lastHeight = node.lastContentHeight = h
  node.lastLocalMatrix = multiply(
    translation(node.lastOffset.x + w / 2, node.lastOffset.y + h / 2),
    rotation(transform?.rotation?.value ?? 0),
    translation(-w / 2, -h / 2),
  )
  node.worldMatrix = multiply(outer, node.lastLocalMatrix)
  for (const child of node.getChildNodes(graph)) placeNode(graph, child, { width: w, height: h }, node.worldMatrix)
}
