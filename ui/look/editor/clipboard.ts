import { shallowReadonly, shallowRef } from 'vue'
import { copyTree } from '../scene/copyTree.ts'
import type { SceneGraph } from '../scene/sceneGraph.ts'
import type { SceneNode } from '../scene/sceneNode.ts'
import type { Rendering } from './context.ts'

/** Stores copied boxes in a separate scene graph, so that later changes of the originals don't affect them. */
export function useClipboard(sceneGraph: SceneGraph, addNode: Rendering['addNode']) {
  const clipboard = shallowRef<SceneGraph | null>(null)
  return {
    clipboard: shallowReadonly(clipboard),
    copyNode(node: SceneNode) {
      clipboard.value = copyTree(sceneGraph, node)
    },
    pasteNode: ((parentId, position) => {
      const copied = clipboard.value?.nodeMap.get(clipboard.value.root ?? '')
      if (!clipboard.value || !copied) return null
      const { nodeMap, root } = copyTree(clipboard.value, copied)
      const pasted = nodeMap.get(root!)!
      pasted.parentNodeId = parentId
      addNode(parentId, position, pasted)
      for (const node of nodeMap.values()) sceneGraph.nodeMap.set(node.nodeId, node)
      return pasted.nodeId
    }) satisfies Rendering['pasteNode'],
  }
}
