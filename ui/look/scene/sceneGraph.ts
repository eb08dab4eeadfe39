import * as P from '#protocol'
import { SceneNode } from './sceneNode.ts'

export interface SceneGraph {
  nodeMap: Map<string, SceneNode>
  root: string | null
}

/** The nodes of a look's boxes, each after its descendants. They edit the look that was given. */
export function buildSceneGraph(display: P.Look.Display): SceneGraph {
  const nodeMap = new Map<string, SceneNode>()
  const root = addTree(nodeMap, P.Look.Element.Display(display), null)
  return { nodeMap, root: root?.nodeId ?? null }
}

/** What isn't a box is content of the box that holds it. */
export function addTree(nodeMap: SceneGraph['nodeMap'], element: P.Look.Element, parentNodeId: string | null) {
  if (!element.IsOfKind('Display')) return null
  const node = new SceneNode(parentNodeId, element)
  for (const child of element.value.elements?.values ?? []) {
    const added = addTree(nodeMap, child, node.nodeId)
    if (added) node.children.push(added.nodeId)
  }
  nodeMap.set(node.nodeId, node)
  return node
}
