import { Extension } from '@tiptap/core'
import { Fragment, type Node, type ResolvedPos, Slice } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import { NodeName } from '../model/names.ts'
import { mendPastedHTML } from './pastedHTML.ts'

/** Every line is a paragraph, an empty one too. */
function readLines(text: string, $context: ResolvedPos) {
  const { schema } = $context.doc.type
  const lines = text
    .split(/\r\n?|\n/)
    .map(line => schema.node(NodeName.Paragraph, null, line ? schema.text(line, $context.marks()) : undefined))
  return new Slice(Fragment.from(lines), 1, 1)
}

/** The texts of all lines, with blanks between them. */
function joinLines({ content }: Slice) {
  const joined: Node[] = []
  content.descendants(node => {
    if (!node.isTextblock) return true
    if (joined.length && node.childCount) joined.push(node.type.schema.text(' '))
    joined.push(...node.content.content)
    return false
  })
  return Fragment.from(joined)
}

/** What other programs copied arrives as it will be read. */
export const pastedText = Extension.create({
  name: 'pastedText',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        transformPastedHTML: mendPastedHTML,
        clipboardTextParser: readLines,
        handlePaste({ state, dispatch }, _event, slice) {
          if (state.selection.$from.parent.type.name !== NodeName.DetailsSummary || slice.content.childCount < 2)
            return false
          dispatch(state.tr.replaceSelection(new Slice(joinLines(slice), 0, 0)).scrollIntoView())
          return true
        },
      },
    }),
  ],
})
