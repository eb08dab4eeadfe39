import { type Editor, posToDOMRect } from '@tiptap/core'
import { NodeSelection } from '@tiptap/pm/state'
import type { VirtualElement } from '@floating-ui/vue'
import { computed, type Ref } from 'vue'

const WRAPPER = '[data-node-view-wrapper]'

/** The page's element of a selected node, without what a view has around it. */
function selectedElement({ state: { selection }, view }: Editor) {
  const element = selection instanceof NodeSelection && view.nodeDOM(selection.from)
  if (!(element instanceof Element)) return null
  return element.matches(WRAPPER) ? element : (element.querySelector(WRAPPER) ?? element)
}

/** An anchor where the selection is. A selected picture is followed while it moves. */
export function getSelectionRect(editor: Editor): VirtualElement {
  const element = selectedElement(editor)
  const { from, to } = editor.state.selection
  const rect = element ? null : posToDOMRect(editor.view, from, to)
  const getBoundingClientRect = () => rect ?? element!.getBoundingClientRect()
  return { getBoundingClientRect, getClientRects: () => [getBoundingClientRect()] }
}

/** The same, while there is an editor and it can be edited. */
export function useSelectionVirtualElement(
  editor: Readonly<Ref<Editor | null | undefined>>,
  editable: Readonly<Ref<boolean>>,
) {
  const virtualElementFromSelection = computed(() =>
    editable.value && editor.value ? getSelectionRect(editor.value) : undefined,
  )
  return { virtualElementFromSelection }
}
