import { mergeAttributes, Node } from '@tiptap/core'
import Mention from '@tiptap/extension-mention'
import type { Node as ProseMirrorNode } from '@tiptap/pm/model'
import { emojiText } from '../emoji/emojiText.ts'
import { getNumericNodeAttribute } from '../model/document.ts'
import { GROUP_TYPE_ID, NodeName, PROFILE_TYPE_ID } from '../model/names.ts'

interface InlineNode {
  others?: Record<string, unknown>
  /** What stands for the node where it is only text. */
  textOf?(node: ProseMirrorNode): string
}
/** A node in the line that stands for something else; in HTML a `span` whose data attribute tells for what. */
const inlineNode = (name: NodeName, attribute: string, dataName: string, { others = {}, textOf }: InlineNode) =>
  Node.create({
    name,
    group: 'inline',
    inline: true,
    atom: true,
    /** An arrow key passes it like a letter. Selected on the way, it would give way to the next letter. */
    selectable: false,
    addAttributes: () => ({
      [attribute]: { default: null, rendered: false, parseHTML: element => element.getAttribute(dataName) },
      ...Object.fromEntries(Object.entries(others).map(([key, value]) => [key, { default: value, rendered: false }])),
    }),
    parseHTML: () => [{ tag: `span[${dataName}]` }],
    renderHTML: ({ node, HTMLAttributes }) => [
      'span',
      mergeAttributes(HTMLAttributes, { [dataName]: node.attrs[attribute] }),
      ...(textOf ? [textOf(node)] : []),
    ],
    ...(textOf && { renderText: ({ node }) => textOf(node) }),
  })

export const customEmoji = inlineNode(NodeName.CustomEmoji, 'emojiId', 'data-emoji-id', {
  textOf: node => emojiText(getNumericNodeAttribute(node, 'emojiId')),
})
export const standardEmoji = inlineNode(NodeName.StandardEmoji, 'emojiName', 'data-emoji-name', {
  textOf: node => node.attrs.emojiName ?? '',
})
export const taggedGroup = inlineNode(NodeName.TaggedGroup, 'groupId', 'data-group-id', {
  others: { torvelType: GROUP_TYPE_ID },
})

/** The toolkit's mention; the pop-up that offers members comes with `createMentionExtension`. */
export const mention = Mention.extend({
  addAttributes() {
    return { ...this.parent?.(), torvelType: { default: PROFILE_TYPE_ID, rendered: false } }
  },
})
