import { mergeAttributes, Node } from '@tiptap/core'
import Mention from '@tiptap/extension-mention'
import type { Node as ProseMirrorNode } from '@tiptap/pm/model'
import { emojiText } from '../emoji/emojiText.ts'
import { getNumericNodeAttribute } from '../model/document.ts'
import { GROUP_TYPE_ID, NodeName, PROFILE_TYPE_ID } from '../model/names.ts'

interface InlineNode {
  others?: Record<string, unknown>
  /** Returns the text for the node where only text is possible. */
  textOf?(node: ProseMirrorNode): string
}
/** Creates an inline node for an emoji or a group. In HTML, it is a `span` with a data attribute that identifies it. */
const inlineNode = (name: NodeName, attribute: string, dataName: string, { others = {}, textOf }: InlineNode) =>
  Node.create({
    name,
    group: 'inline',
    inline: true,
    atom: true,
    /** Lets an arrow key move past it like a letter. If the key selected it, the next letter would replace it. */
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

/** Tiptap's mention. `createMentionExtension` adds the pop-up that offers members. */
export const mention = Mention.extend({
  addAttributes() {
    return { ...this.parent?.(), torvelType: { default: PROFILE_TYPE_ID, rendered: false } }
  },
})
