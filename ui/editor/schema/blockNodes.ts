import { Node } from '@tiptap/core'
import Image from '@tiptap/extension-image'
import { NodeName } from '../model/names.ts'

/** A picture: uploaded (`uuid`), from elsewhere (`customSource`), or on its way up (`file`). */
export const mImage = Image.extend({
  name: NodeName.MImage,
  addAttributes: () =>
    Object.fromEntries(['customSource', 'file', 'uuid'].map(name => [name, { default: null, rendered: false }])),
})

/** What the editor can't edit. Its `element` is saved as it came. */
export const keptElement = Node.create({
  name: NodeName.KeptElement,
  group: 'block',
  atom: true,
  addAttributes: () => ({ element: { default: null, rendered: false } }),
  renderHTML: () => ['div', { class: 'de-kept-element' }],
})
