import { type Editor, posToDOMRect } from '@tiptap/core'
import { NodeSelection } from '@tiptap/pm/state'
import type { VirtualElement } from '@floating-ui/vue'
import { computed, type Ref } from 'vue'

const WRAPPER = '[data-node-view-wrapper]'

/** Returns the DOM element of a selected node, without the container that Tiptap adds around a node view. */
function selectedElement({ state: { selection }, view }: Editor) {
  const element = selection instanceof NodeSelection && view.nodeDOM(selection.from)
  if (!(element instanceof Element)) return null
  return element.matches(WRAPPER) ? element : (element.querySelector(WRAPPER) ?? element)
}

/** Returns an anchor for floating elements at the selection. It follows a selected picture that moves. */
export function getSelectionRect(editor: Editor): VirtualElement {
  const element = selectedElement(editor)
  const { from, to } = editor.state.selection
  const rect = element ? null : posToDOMRect(editor.view, from, to)
  const getBoundingClientRect = () => rect ?? element!.getBoundingClientRect()
  return { getBoundingClientRect, getClientRects: () => [getBoundingClientRect()] }
}

/**
 * Returns the anchor at the selection as a computed value, undefined without an editor or while `editable` is false.
 */
export function useSelectionVirtualElement(
  editor: Readonly<Ref<Editor | null | undefined>>,
  editable: Readonly<Ref<boolean>>,
) {
  const virtualElementFromSelection = computed(() =>
    editable.value && editor.value ? getSelectionRect(editor.value) : undefined,
  )
  return { virtualElementFromSelection }
}
