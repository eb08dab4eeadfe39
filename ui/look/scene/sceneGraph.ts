import * as P from '#protocol'
import { SceneNode } from './sceneNode.ts'

export interface SceneGraph {
  nodeMap: Map<string, SceneNode>
  root: string | null
}

/** Creates a node for each box of a look, descendants first. The nodes modify the given look. */
export function buildSceneGraph(display: P.Look.Display): SceneGraph {
  const nodeMap = new Map<string, SceneNode>()
  const root = addTree(nodeMap, P.Look.Element.Display(display), null)
  return { nodeMap, root: root?.nodeId ?? null }
}

/** Adds a node for a box and each box in it. Other elements get no node, since they are the content of their box. */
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
