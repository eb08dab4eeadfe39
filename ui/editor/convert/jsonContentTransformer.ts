import type { Editor, JSONContent } from '@tiptap/core'
import type * as P from '#protocol'
import { isNotBlank } from '#client/util/text.ts'
import { NodeName } from '../model/names.ts'
import { DisplayElementBuilder as build } from './displayElementBuilder.ts'
import { createElementTransformer, withNumber } from './elementTransformer.ts'
import { linkTexts } from './linkTexts.ts'

/** Converts a picture. Returns null while it is still uploading. */
function convertImage({ attrs }: JSONContent) {
  if (attrs?.uuid) return build.createUploadedImage(attrs.uuid)
  return isNotBlank(attrs?.customSource) ? build.createImage(attrs.customSource) : null
}

const { convertJSONNodeContent, convertJSONNode, convertDocument } = createElementTransformer<P.Display.Element>(
  build,
  {
    nodes: {
      [NodeName.CustomEmoji]: withNumber('emojiId', build.createCustomEmoji),
      [NodeName.StandardEmoji]: ({ attrs }) => (attrs?.emojiName ? build.createStandardEmoji(attrs.emojiName) : null),
      [NodeName.Mention]: withNumber('id', build.createMention),
      [NodeName.TaggedGroup]: withNumber('groupId', build.createTaggedGroup),
      [NodeName.MImage]: convertImage,
      [NodeName.UnsupportedElement]: ({ attrs }) => attrs?.element ?? null,
    },
    link: (_, text, { attrs }) => build.createLink(attrs?.href ?? '', text),
    createColor: build.createColor,
    linkTexts,
  },
)
const toTorvelFromJSONContent = (doc: JSONContent) => build.createRoot(convertDocument(doc))

/** Converts the editor's document to the format in which it is sent. */
export const JSONContentTransformer = {
  convertJSONNodeContent,
  convertJSONNode,
  toTorvelFromJSONContent,
  toTorvel: (editor: Editor) => toTorvelFromJSONContent(editor.getJSON()),
}
