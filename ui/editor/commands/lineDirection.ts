import { Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'

/** Matches a line whose first letter belongs to a right-to-left script. */
const RIGHT_TO_LEFT = /^\P{L}*(?=\p{L})[\u0590-\u08ff]/u

/**
 * Marks the line at the caret as right-to-left for ProseMirror, so that an arrow key can move past an emoji there. Sets
 * only a style, since a list item or a quote with `dir="auto"` ignores text that has a `dir` of its own.
 */
export const lineDirection = Extension.create({
  name: 'lineDirection',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        decorations({ doc, selection: { $head } }) {
          const { isTextblock, textContent, type } = $head.parent
          if (!isTextblock || type.spec.code || !RIGHT_TO_LEFT.test(textContent)) return null
          return DecorationSet.create(doc, [
            Decoration.node($head.before(), $head.after(), { style: 'direction: rtl' }),
          ])
        },
      },
    }),
  ],
})
