import type { Editor, JSONContent } from '@tiptap/core'
import type * as P from '#protocol'
import { unbuilt } from '../../unbuilt.ts'
import { getTrimmedJSON } from '../model/document.ts'
import { JSONContentBuilder } from '../model/jsonContentBuilder.ts'
import { JSONContentTransformer } from './jsonContentTransformer.ts'
import { TorvelTransformer } from './torvelTransformer.ts'

const { toTorvelFromJSONContent } = JSONContentTransformer

/** Between the editor and what is sent, in both directions. */
export const DisplayContentConverter = {
  toTorvel: (editor: Editor) => toTorvelFromJSONContent(getTrimmedJSON(editor)),
  toTorvelFromJSONContent,
  toJSON(root: P.Display.Element): JSONContent {
    const doc = TorvelTransformer.toJSONContent(root)
    return doc.content?.length ? doc : { ...doc, content: [JSONContentBuilder.createParagraph()] }
  },

  // The text of looks has its own vocabulary, and comes with the look editor.
  toLookTorvel: (_editor: Editor): P.Look.Element => unbuilt(),
  toLookTorvelFromJSONContent: (_doc: JSONContent): P.Look.Element => unbuilt(),
  toJSONFromLook: (_element: P.Look.Element): JSONContent => unbuilt(),
}
