import { Extension } from '@tiptap/core'
import { NodeName } from '../model/names.ts'

/** What has a bar or a bullet at its side has it where its text begins. */
export const blockDirection = Extension.create({
  name: 'blockDirection',
  addGlobalAttributes: () => [
    {
      types: [NodeName.BlockQuote, NodeName.ListItem],
      attributes: { dir: { default: 'auto', parseHTML: () => 'auto' } },
    },
  ],
})
