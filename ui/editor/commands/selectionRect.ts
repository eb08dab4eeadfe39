import type { Editor } from '@tiptap/core'
import type { VirtualElement } from '@floating-ui/vue'
import type { ComputedRef, Ref } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

/** An anchor where the selection is. A selected picture or emoji is followed while it moves. */
export const getSelectionRect: (editor: Editor) => VirtualElement = unbuilt

/** The same, while there is an editor and it can be edited. */
export const useSelectionVirtualElement: (
  editor: Readonly<Ref<Editor | null | undefined>>,
  editable: Readonly<Ref<boolean>>,
) => { virtualElementFromSelection: ComputedRef<VirtualElement | undefined> } = unbuilt
