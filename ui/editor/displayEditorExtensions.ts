import type { AnyExtension } from '@tiptap/core'
import NodeRange from '@tiptap/extension-node-range'
import { keptElement, mImage } from './schema/blockNodes.ts'
import { details, detailsContent, detailsSummary, stockExtensions } from './schema/extensions.ts'
import { customEmoji, standardEmoji, taggedGroup } from './schema/inlineNodes.ts'
import { mLink } from './schema/mLink.ts'
import { mSpoiler } from './schema/mSpoiler.ts'
import { commandList } from './slash/commandList.ts'
import CustomEmojiComponent from './views/CustomEmojiComponent.vue'
import KeptElementComponent from './views/KeptElementComponent.vue'
import MImageComponent from './views/MImageComponent.vue'
import { nodeView } from './views/nodeView.ts'
import StandardEmojiComponent from './views/StandardEmojiComponent.vue'
import TaggedGroupComponent from './views/TaggedGroupComponent.vue'

/**
 * What every editor starts from: the schema with its views and keys. `schemaExtensions` is the same without a page.
 * Mentions come with `createMentionExtension`, since they depend on the group.
 */
export const displayEditorExtensions: AnyExtension[] = [
  ...stockExtensions,
  details,
  detailsContent,
  detailsSummary,
  commandList,
  customEmoji.extend({ addNodeView: nodeView(CustomEmojiComponent) }),
  standardEmoji.extend({ addNodeView: nodeView(StandardEmojiComponent) }),
  taggedGroup.extend({ addNodeView: nodeView(TaggedGroupComponent) }),
  mImage.extend({ addNodeView: nodeView(MImageComponent) }),
  keptElement.extend({ addNodeView: nodeView(KeptElementComponent) }),
  mLink,
  mSpoiler,
  NodeRange.configure({ depth: 0 }),
]
