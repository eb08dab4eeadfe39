import { NodeViewWrapper } from '@tiptap/vue-3'
import { type FunctionalComponent, h, inject } from 'vue'

/**
 * The outermost element of a node view. Read-only texts use the same views, but outside an editor, where Tiptap doesn't
 * provide `onDragStart`.
 */
export const NodeFrame: FunctionalComponent<{ as?: string }> = ({ as = 'span' }, { slots }) =>
  inject('onDragStart', null) ? h(NodeViewWrapper, { as }, slots) : h(as, slots.default?.())
NodeFrame.props = ['as']
