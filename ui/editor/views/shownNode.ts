import type { Editor } from '@tiptap/core'

/** What a node's view needs of the toolkit's properties. In a text that is only read, there is the node alone. */
export interface ShownNode {
  node: { attrs: Record<string, any> }
  editor?: Editor
  updateAttributes?(attributes: Record<string, unknown>): void
  deleteNode?(): void
}
