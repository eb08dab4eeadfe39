import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { unbuilt } from '../../unbuilt.ts'

export interface BlockTarget {
  resultElement: Element | null
  resultNode: Node | null
  /** In the document. */
  pos: number | null
}
/** What stands at a point, or beside it in the given direction. */
export const findNodeAtPoint: (editor: Editor, x: number, y: number, direction?: 'right' | 'left') => BlockTarget =
  unbuilt
