import type { Editor, JSONContent } from '@tiptap/core'
import * as P from '#protocol'
import { NodeName } from '../model/names.ts'
import { createElementTransformer, withNumber } from './elementTransformer.ts'
import { LookElementBuilder as build } from './lookElementBuilder.ts'

type DisplayFields = Partial<Omit<P.Look.Display, 'elements'>>

const { convertJSONNodeContent, convertJSONNode, convertDocument } = createElementTransformer<P.Look.Element>(build, {
  nodes: {
    [NodeName.CustomEmoji]: withNumber('emojiId', build.createEmoji),
    [NodeName.UnsupportedElement]: null,
    [NodeName.Mention]: null,
    [NodeName.MImage]: null,
    [NodeName.StandardEmoji]: null,
    [NodeName.TaggedGroup]: null,
  },
  link: null,
  createColor: build.createFontColor,
})
const toTorvelFromJSONContent = (doc: JSONContent, fields: DisplayFields = {}) =>
  P.Look.Element.Display(new P.Look.Display({ ...fields, elements: new P.Look.Elements(convertDocument(doc)) }))

/** Converts the editor's document to the text of a box in a look, which can't contain links, mentions or pictures. */
export const LookJSONContentTransformer = {
  convertJSONNodeContent,
  convertJSONNode,
  toTorvelFromJSONContent,
  toTorvel: (editor: Editor, fields?: DisplayFields) => toTorvelFromJSONContent(editor.getJSON(), fields),
}
