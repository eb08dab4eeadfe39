import type { MarkViewRenderer } from '@tiptap/core'
import { VueMarkViewRenderer } from '@tiptap/vue-3'
import { type Component, h } from 'vue'

/**
 * Creates a mark view. When an input method composes text in it, ProseMirror destroys the view, but still needs its
 * elements. Vue removes the element of a single component, but not of one in an array.
 */
export const markView = (component: Component) => (): MarkViewRenderer =>
  VueMarkViewRenderer({
    setup:
      ({ editor }) =>
      () => [h(component, { editor })],
  })
