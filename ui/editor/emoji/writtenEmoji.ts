import { getNumericNodeAttribute } from '../model/document.ts'
import { customEmoji } from '../schema/inlineNodes.ts'
import { emojiText } from './emojiText.ts'

/** An emoji that is text wherever it leaves the editor. */
export const writtenEmoji = customEmoji.extend({
  renderText: ({ node }) => emojiText(getNumericNodeAttribute(node, 'emojiId')),
  renderHTML({ node }) {
    return ['span', { 'data-emoji-id': node.attrs.emojiId }, emojiText(getNumericNodeAttribute(node, 'emojiId'))]
  },
})
