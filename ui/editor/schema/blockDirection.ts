import { Extension } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import { NodeName } from '../model/names.ts'

const SIDED = new Set<string>([NodeName.BlockQuote, NodeName.BulletList, NodeName.OrderedList])

function directionsOf(doc: Node) {
  const found: Decoration[] = []
  doc.forEach((node, at) => {
    if (SIDED.has(node.type.name)) found.push(Decoration.node(at, at + node.nodeSize, { dir: 'auto' }))
  })
  return DecorationSet.create(doc, found)
}
const key = new PluginKey<DecorationSet>('blockDirection')

/** What has a bar or bullets at its side has them where its text begins. */
export const blockDirection = Extension.create({
  name: 'blockDirection',
  addProseMirrorPlugins: () => [
    new Plugin({
      key,
      state: {
        init: (_, { doc }) => directionsOf(doc),
        apply: (tr, known) => (tr.docChanged ? directionsOf(tr.doc) : known),
      },
      props: { decorations: state => key.getState(state) },
    }),
  ],
})
