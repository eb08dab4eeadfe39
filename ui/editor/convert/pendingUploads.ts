import type { JSONContent } from '@tiptap/core'
import * as P from '#protocol'
import { useDraftStore } from '#client/stores/draft.ts'
import type { LocalPicture } from '../model/jsonContentBuilder.ts'
import { NodeName } from '../model/names.ts'
import { uploadPicture } from '../views/uploadPicture.ts'
import { DisplayElementBuilder as build } from './displayElementBuilder.ts'

const pendingFiles = new WeakMap<P.Display.Element, LocalPicture>()
export const pendingFileOf = (element: P.Display.Element) => pendingFiles.get(element) ?? null

/**
 * Uploads a picture and returns an empty element, which becomes the picture when the upload succeeds, and stays empty
 * otherwise.
 */
function createUploadPlaceholder(file: LocalPicture) {
  const element = new P.Display.Element({ kind: P.Display.ElementKind.Empty() })
  pendingFiles.set(element, file)
  uploadPicture(file)
    .then(
      uuid => {
        element.kind = build.createUploadedImage(uuid).kind
        useDraftStore().storeChanged()
      },
      () => {},
    )
    .finally(() => pendingFiles.delete(element))
  return element
}

/**
 * Prepares a document for a draft: replaces each picture that is still uploading with an element that becomes the
 * picture after the upload. The stored format can't contain local files.
 */
export function replacePendingUploads(node: JSONContent): JSONContent {
  const { type, attrs, content } = node
  if (type === NodeName.MImage && attrs?.file && !attrs.uuid)
    return { type: NodeName.UnsupportedElement, attrs: { element: createUploadPlaceholder(attrs.file) } }
  return content ? { ...node, content: content.map(replacePendingUploads) } : node
}
