import { Node } from '@tiptap/core'
import Image from '@tiptap/extension-image'
import { toSafePictureAddress } from '../links.ts'
import { NodeName } from '../model/names.ts'
import { addressForCopy, readPicture } from './pictures.ts'

const hidden = { default: null, rendered: false }

/**
 * A picture: uploaded (`uuid`), from elsewhere (`customSource`), or on its way up (`file`). HTML carries them, so that
 * pictures can be copied.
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

/** What the editor can't edit. Its `element` is saved as it came. */
export const keptElement = Node.create({
  name: NodeName.KeptElement,
  group: 'block',
  atom: true,
  addAttributes: () => ({ element: hidden }),
  renderHTML: () => ['div', { class: 'de-kept-element' }],
})
