import { Node } from '@tiptap/core'
import Image from '@tiptap/extension-image'
import { toSafePictureAddress } from '../links.ts'
import { NodeName } from '../model/names.ts'
import { addressForCopy, readPicture } from './pictures.ts'

const hidden = { default: null, rendered: false }

/**
 * A picture: uploaded (`uuid`), external (`customSource`), or still uploading (`file`). Its HTML contains the address
 * or the ID, so that pictures can be copied.
 */
export const mImage = Image.extend({
  name: NodeName.MImage,
  addAttributes: () => ({ customSource: hidden, file: hidden, uuid: hidden }),
  parseHTML: () => [{ tag: 'img', getAttrs: picture => readPicture(picture) ?? false }],
  renderHTML({ node: { attrs } }) {
    if (attrs.uuid) return ['img', { 'data-uuid': attrs.uuid }]
    return ['img', { src: attrs.file ? addressForCopy(attrs.file) : toSafePictureAddress(attrs.customSource) }]
  },
  addInputRules: () => [],
})

/** A block for an element that the editor doesn't support. The `element` is saved unchanged. */
export const unsupportedElement = Node.create({
  name: NodeName.UnsupportedElement,
  group: 'block',
  atom: true,
  addAttributes: () => ({ element: hidden }),
  renderHTML: () => ['div', { class: 'de-unsupported-element' }],
})
