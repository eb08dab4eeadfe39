import { computed, type WritableComputedRef } from 'vue'
import type * as P from '#protocol'
import { LocatedError } from '#client/util/errors.ts'
import { createInjectionContext } from '#ui/kit/base/injectionContext.ts'
import type { Rendering } from '../editor/context.ts'
import type { SceneNode } from '../scene/sceneNode.ts'

type Editing = Pick<Rendering, 'change' | 'edits' | 'getNode' | 'selectedNodes'>

/** Context for the fields of the panel, which edit the selected box if it is the only one. */
export const { provideContext: provideSidebarContext, injectContext: injectSidebarContext } = createInjectionContext(
  'Sidebar',
  ({ change, edits, getNode, selectedNodes }: Editing) => {
    const selectedNode = computed(() => (selectedNodes.value.length === 1 ? selectedNodes.value[0]! : null))

    /**
     * Creates a value of the selected box for `v-model`, which is updated with every change of the box. It keeps
     * editing this box when another one is selected, since new fields are created for that one.
     */
    function nodeField<T>(
      read: (node: SceneNode) => T,
      write: (node: SceneNode, value: T) => void,
    ): WritableComputedRef<T> {
      const node = selectedNode.value
      if (!node?.display) throw new LocatedError('Sidebar/field', 'No box is selected.')
      return computed({
        get() {
          void edits.value
          return read(node)
        },
        set: value => change(node, () => write(node, value)),
      })
    }
    const field = <T>(read: (display: P.Look.Display) => T, write: (display: P.Look.Display, value: T) => void) =>
      nodeField<T>(
        ({ display }) => read(display!),
        ({ display }, value) => write(display!, value),
      )
    return {
      selectedNode,
      parentOfSelectedNode: computed(() => getNode(selectedNode.value?.parentNodeId ?? null)),
      selectedDisplay: computed(() => selectedNode.value?.display ?? null),
      field,
      nodeField,
    }
  },
)
