import type { Editor } from '@tiptap/core'

/** Those of Tiptap's props that our node views use. In a read-only text, there is only `node`. */
export interface NodeComponentProps {
  node: { attrs: Record<string, any> }
  editor?: Editor
  updateAttributes?(attributes: Record<string, unknown>): void
  deleteNode?(): void
}
