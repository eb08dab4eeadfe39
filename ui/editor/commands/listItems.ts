import { Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'
import { NodeName } from '../model/names.ts'

/** In a list that is sent, every line is an item. So it is one from the beginning, also below code or a toggle list. */
export const listItems = Extension.create({
  name: 'listItems',
  addProseMirrorPlugins: () => [
    new Plugin({
      appendTransaction(transactions, _, { doc, tr }) {
        if (!transactions.some(({ docChanged }) => docChanged)) return null
        doc.descendants((node, pos, parent, index) => {
          const isFurtherLine = index > 0 && node.type.name === NodeName.Paragraph
          if (isFurtherLine && parent?.type.name === NodeName.ListItem) tr.split(tr.mapping.map(pos))
          return !node.isTextblock
        })
        return tr.docChanged ? tr : null
      },
    }),
  ],
})
