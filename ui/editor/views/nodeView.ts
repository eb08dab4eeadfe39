import type { NodeViewRenderer } from '@tiptap/core'
import { VueNodeViewRenderer } from '@tiptap/vue-3'
import type { Component } from 'vue'

/** Creates a node view. Our components have only those of Tiptap's props that read-only texts can provide as well. */
export const nodeView = (component: Component) => (): NodeViewRenderer => VueNodeViewRenderer(component as never)
