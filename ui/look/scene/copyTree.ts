import { cloneLookElement } from '../values/cloneLookElement.ts'
import { addTree, type SceneGraph } from './sceneGraph.ts'
import type { SceneNode } from './sceneNode.ts'

/** Copies a box and its descendants into a new graph, with their shapes and inputs, which the look doesn't store. */
export function copyTree(graph: SceneGraph, node: SceneNode): SceneGraph {
  const copy: SceneGraph = { nodeMap: new Map(), root: null }
  const root = addTree(copy.nodeMap, cloneLookElement(node.element), null)
  if (root) copyNodeState(graph, node, copy, root)
  return { ...copy, root: root?.nodeId ?? null }
}

function copyNodeState(graph: SceneGraph, from: SceneNode, copy: SceneGraph, to: SceneNode) {
  to.svgPath = from.svgPath
  to.inputState = from.inputState && { ...structuredClone(from.inputState), isFocused: false }
  const copies = to.getChildNodes(copy)
  for (const [index, child] of from.getChildNodes(graph).entries()) copyNodeState(graph, child, copy, copies[index]!)
}
