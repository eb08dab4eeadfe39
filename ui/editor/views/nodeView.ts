import type { NodeViewRenderer } from '@tiptap/core'
import { VueNodeViewRenderer } from '@tiptap/vue-3'
import type { Component } from 'vue'

/** Our views take only those of the toolkit's properties that a read-only text has as well. */
export const nodeView = (component: Component) => (): NodeViewRenderer => VueNodeViewRenderer(component as never)
