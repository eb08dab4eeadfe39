import type { JSONContent } from '@tiptap/core'
import * as P from '#protocol'
import { NodeName } from '../model/names.ts'
import { uploadPicture } from '../views/uploadPicture.ts'
import { DisplayElementBuilder as build } from './displayElementBuilder.ts'

const files = new WeakMap<P.Display.Image, File>()
export const fileOnItsWay = (image: P.Display.Image) => files.get(image) ?? null

/** Stands for a picture until its upload ends: then it becomes the stored one, or nothing. */
function createPictureOnItsWay(file: File) {
  const image = new P.Display.Image()
  const element = new P.Display.Element({ kind: P.Display.ElementKind.Image(image) })
  files.set(image, file)
  uploadPicture(file).then(
    uuid => {
      element.kind = build.createUploadedImage(uuid).kind
    },
    () => {
      element.kind = P.Display.ElementKind.Empty()
    },
  )
  return element
}

/** Makes a document ready to be kept as a draft: what is sent has no place for pictures that are still uploaded. */
export function keepPicturesOnTheirWay(node: JSONContent): JSONContent {
  const { type, attrs, content } = node
  if (type === NodeName.MImage && attrs?.file && !attrs.uuid)
    return { type: NodeName.KeptElement, attrs: { element: createPictureOnItsWay(attrs.file) } }
  return content ? { ...node, content: content.map(keepPicturesOnTheirWay) } : node
}
