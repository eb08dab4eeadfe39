import type { AnyExtension, KeyboardShortcutCommand } from '@tiptap/core'
import { Placeholder } from '@tiptap/extensions'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { blockJoining } from './commands/blockJoining.ts'
import { blockSelection } from './commands/blockSelection.ts'
import { codeBlocks } from './commands/codeBlocks.ts'
import { ignoreButtonKeys } from './commands/ignoreButtonKeys.ts'
import { lineDirection } from './commands/lineDirection.ts'
import { quotes } from './commands/quotes.ts'
import { toggleList, toggleSummary } from './commands/toggleLists.ts'
import { typeBelowPictures } from './commands/typeBelowPictures.ts'
import { NodeName } from './model/names.ts'
import { pastedText } from './paste/pastedText.ts'
import { mImage, unsupportedElement } from './schema/blockNodes.ts'
import { detailsContent, stockExtensions } from './schema/extensions.ts'
import { customEmoji, standardEmoji, taggedGroup } from './schema/inlineNodes.ts'
import { mLink } from './schema/mLink.ts'
import { mSpoiler } from './schema/mSpoiler.ts'
import { commandList } from './slash/commandList.ts'
import AddLink from './toolbar/AddLink.vue'
import CustomEmojiComponent from './views/CustomEmojiComponent.vue'
import MImageComponent from './views/MImageComponent.vue'
import { markView } from './views/markView.ts'
import { nodeView } from './views/nodeView.ts'
import Spoiler from './views/Spoiler.vue'
import StandardEmojiComponent from './views/StandardEmojiComponent.vue'
import TaggedGroupComponent from './views/TaggedGroupComponent.vue'
import UnsupportedElementComponent from './views/UnsupportedElementComponent.vue'

const addLink: KeyboardShortcutCommand = ({ editor }) => {
  useAppLayoutStore().setOverlay(AddLink, { editor })
  return true
}

/**
 * Extensions of every editor: the schema with its views and keyboard shortcuts. `schemaExtensions` is the same schema
 * without them. `createMentionExtension` adds mentions, since they depend on the group.
 */
export const displayEditorExtensions: AnyExtension[] = [
  ...stockExtensions,
  toggleList,
  detailsContent,
  toggleSummary,
  commandList,
  customEmoji.extend({ addNodeView: nodeView(CustomEmojiComponent) }),
  standardEmoji.extend({ addNodeView: nodeView(StandardEmojiComponent) }),
  taggedGroup.extend({ addNodeView: nodeView(TaggedGroupComponent) }),
  mImage.extend({ addNodeView: nodeView(MImageComponent) }),
  unsupportedElement.extend({ addNodeView: nodeView(UnsupportedElementComponent) }),
  mLink.extend({
    addKeyboardShortcuts() {
      return { ...this.parent?.(), 'Mod-l': addLink }
    },
  }),
  mSpoiler.extend({ addMarkView: markView(Spoiler) }),
  blockSelection,
  pastedText,
  typeBelowPictures,
  ignoreButtonKeys,
  codeBlocks,
  quotes,
  lineDirection,
  blockJoining,
]

/** Shows a placeholder in the empty block at the caret. A text from `given` replaces the default one. */
export const placeholder = (given: () => string | null | undefined) =>
  Placeholder.configure({
    includeChildren: true,
    showOnlyCurrent: false,
    placeholder({ node, hasAnchor }) {
      if (node.type.name === NodeName.DetailsSummary) return 'Write a short summary...'
      if (!hasAnchor) return ''
      const byWidth = useAppLayoutStore().isMobile
        ? 'Write something...'
        : 'Write something, or press "/" for commands...'
      return given() ?? byWidth
    },
  })
