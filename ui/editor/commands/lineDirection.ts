import { Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'

/** A line whose first letter is one of a script that runs from right to left. */
const RIGHT_TO_LEFT = /^\P{L}*(?=\p{L})[\u0590-\u08ff]/u

/**
 * Lets the toolkit know that the line at the caret runs from right to left, so that an arrow key can pass an emoji there.
 * By its style alone: a list item or a quote takes its own side from no text that has a `dir`.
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
