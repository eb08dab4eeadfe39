import type { Editor } from '@tiptap/core'

/** Props that Tiptap passes to our node views. A read-only text passes only `node`. */
export interface NodeComponentProps {
  node: { attrs: Record<string, any> }
  editor?: Editor
  updateAttributes?(attributes: Record<string, unknown>): void
  deleteNode?(): void
}
