import { NodeViewWrapper } from '@tiptap/vue-3'
import { type FunctionalComponent, h, inject } from 'vue'

/** The outermost element of a node's view. Texts that are only read have the views too, and no editor around them. */
export const NodeFrame: FunctionalComponent<{ as?: string }> = ({ as = 'span' }, { slots }) =>
  inject('onDragStart', null) ? h(NodeViewWrapper, { as }, slots) : h(as, slots.default?.())
NodeFrame.props = ['as']
