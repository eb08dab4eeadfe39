import type { Editor, JSONContent } from '@tiptap/core'
import type * as P from '#protocol'
import { getTrimmedJSON, trimDoc } from '../model/document.ts'
import { JSONContentBuilder } from '../model/jsonContentBuilder.ts'
import { linkAddresses } from '../schema/linkAddresses.ts'
import { JSONContentTransformer } from './jsonContentTransformer.ts'
import { LookJSONContentTransformer } from './lookJSONContentTransformer.ts'
import { LookTorvelTransformer } from './lookTorvelTransformer.ts'
import { replacePendingUploads } from './pendingUploads.ts'
import { TorvelTransformer } from './torvelTransformer.ts'

const { toTorvelFromJSONContent } = JSONContentTransformer
const toDraftFromJSONContent = (doc: JSONContent) => toTorvelFromJSONContent(replacePendingUploads(doc))
/** Adds an empty line to an empty document, since the editor needs one to type in. */
const withOneLine = (doc: JSONContent): JSONContent =>
  doc.content?.length ? doc : { ...doc, content: [JSONContentBuilder.createParagraph()] }

/** Converts between the editor's document and the formats that are sent to the server. */
export const DisplayContentConverter = {
  toTorvel: (editor: Editor) => toTorvelFromJSONContent(trimDoc(linkAddresses(editor.state.tr).doc.toJSON())),
  toTorvelFromJSONContent,
  toDraft: (editor: Editor) => toDraftFromJSONContent(getTrimmedJSON(editor)),
  toDraftFromJSONContent,
  toJSON: (root: P.Display.Element) => withOneLine(TorvelTransformer.toJSONContent(root)),

  // The text of looks has its own element types.
  toLookTorvel: (editor: Editor) => LookJSONContentTransformer.toTorvelFromJSONContent(getTrimmedJSON(editor)),
  toLookTorvelFromJSONContent: (doc: JSONContent) => LookJSONContentTransformer.toTorvelFromJSONContent(doc),
  toJSONFromLook: (display: P.Look.Element) => withOneLine(LookTorvelTransformer.toJSONContent(display)),
}
