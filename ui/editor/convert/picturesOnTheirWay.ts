import type { JSONContent } from '@tiptap/core'
import * as P from '#protocol'
import { useDraftStore } from '#client/stores/draft.ts'
import type { LocalPicture } from '../model/jsonContentBuilder.ts'
import { NodeName } from '../model/names.ts'
import { uploadPicture } from '../views/uploadPicture.ts'
import { DisplayElementBuilder as build } from './displayElementBuilder.ts'

const files = new WeakMap<P.Display.Element, LocalPicture>()
export const fileOnItsWay = (element: P.Display.Element) => files.get(element) ?? null

/**
 * Uploads a picture and returns an empty element, which becomes the picture when the upload succeeds, and stays empty
 * otherwise.
 */
function createPictureOnItsWay(file: LocalPicture) {
  const element = new P.Display.Element({ kind: P.Display.ElementKind.Empty() })
  files.set(element, file)
  uploadPicture(file)
    .then(
      uuid => {
        element.kind = build.createUploadedImage(uuid).kind
        useDraftStore().storeChanged()
      },
      () => {},
    )
    .finally(() => files.delete(element))
  return element
}

/**
 * Prepares a document for a draft: replaces each picture that is still uploading with an element that becomes the
 * picture after the upload. The stored format can't contain local files.
 */
export function keepPicturesOnTheirWay(node: JSONContent): JSONContent {
  const { type, attrs, content } = node
  if (type === NodeName.MImage && attrs?.file && !attrs.uuid)
    return { type: NodeName.KeptElement, attrs: { element: createPictureOnItsWay(attrs.file) } }
  return content ? { ...node, content: content.map(keepPicturesOnTheirWay) } : node
}
