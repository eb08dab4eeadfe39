import { computed, type Ref, readonly, ref, shallowReadonly, shallowRef, watch } from 'vue'
import type { SceneGraph } from '../scene/sceneGraph.ts'
import type { SceneNode } from '../scene/sceneNode.ts'

/** Manages the selected boxes and the hovered one. */
export function useSelection(sceneGraph: SceneGraph, structure: Ref<number>, markNeedsRender: () => void) {
  const selectedNodeIds = shallowRef<ReadonlySet<string>>(new Set())
  const selectedNodes = computed(() => {
    void structure.value
    return [...selectedNodeIds.value].map(id => sceneGraph.nodeMap.get(id)).filter(node => node !== undefined)
  })
  const hoveredNodeId = ref<string | null>(null)
  const idOf = (node: SceneNode | string) => (typeof node === 'string' ? node : node.nodeId)

  watch([selectedNodeIds, hoveredNodeId], markNeedsRender)
  return {
    selectedNodeIds: shallowReadonly(selectedNodeIds),
    selectedNodes,
    selectNode(node: SceneNode | string) {
      selectedNodeIds.value = new Set([...selectedNodeIds.value, idOf(node)])
    },
    unselectNode(node: SceneNode | string) {
      const left = new Set(selectedNodeIds.value)
      const wasSelected = left.delete(idOf(node))
      if (wasSelected) selectedNodeIds.value = left
      return wasSelected
    },
    unselectAll() {
      if (selectedNodeIds.value.size) selectedNodeIds.value = new Set()
    },
    hoveredNodeId: readonly(hoveredNodeId),
    setHoveredNode(id: string | null) {
      hoveredNodeId.value = id
    },
  }
}
