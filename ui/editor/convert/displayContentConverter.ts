import type { Editor, JSONContent } from '@tiptap/core'
import type * as P from '#protocol'
import { getTrimmedJSON, trimDoc } from '../model/document.ts'
import { JSONContentBuilder } from '../model/jsonContentBuilder.ts'
import { linkAddresses } from '../schema/linkAddresses.ts'
import { JSONContentTransformer } from './jsonContentTransformer.ts'
import { LookJSONContentTransformer } from './lookJSONContentTransformer.ts'
import { LookTorvelTransformer } from './lookTorvelTransformer.ts'
import { keepPicturesOnTheirWay } from './picturesOnTheirWay.ts'
import { TorvelTransformer } from './torvelTransformer.ts'

const { toTorvelFromJSONContent } = JSONContentTransformer
const toDraftFromJSONContent = (doc: JSONContent) => toTorvelFromJSONContent(keepPicturesOnTheirWay(doc))
/** The editor needs a line to write in. */
const withOneLine = (doc: JSONContent): JSONContent =>
  doc.content?.length ? doc : { ...doc, content: [JSONContentBuilder.createParagraph()] }

/** Between the editor and what is sent, in both directions. */
export const DisplayContentConverter = {
  toTorvel: (editor: Editor) => toTorvelFromJSONContent(trimDoc(linkAddresses(editor.state.tr).doc.toJSON())),
  toTorvelFromJSONContent,
  toDraft: (editor: Editor) => toDraftFromJSONContent(getTrimmedJSON(editor)),
  toDraftFromJSONContent,
  toJSON: (root: P.Display.Element) => withOneLine(TorvelTransformer.toJSONContent(root)),

  // The text of looks has a vocabulary of its own.
  toLookTorvel: (editor: Editor) => LookJSONContentTransformer.toTorvelFromJSONContent(getTrimmedJSON(editor)),
  toLookTorvelFromJSONContent: (doc: JSONContent) => LookJSONContentTransformer.toTorvelFromJSONContent(doc),
  toJSONFromLook: (display: P.Look.Element) => withOneLine(LookTorvelTransformer.toJSONContent(display)),
}
