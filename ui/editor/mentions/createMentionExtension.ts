import type { AnyExtension } from '@tiptap/core'
import type { SuggestionOptions } from '@tiptap/suggestion'
import type { MaybeRef } from 'vue'
import type { AccountProfile } from '#client/model/account/profile.ts'
import type { Group } from '#client/model/group/group.ts'
import { unbuilt } from '../../unbuilt.ts'
import { mention } from '../schema/inlineNodes.ts'
import MentionComponent from '../views/MentionComponent.vue'
import { nodeView } from '../views/nodeView.ts'

/** The group whose members can be mentioned. */
export type MentionContext = MaybeRef<Group | null | undefined>

export const useMentionSuggestion: (
  context: MentionContext,
) => Pick<SuggestionOptions<AccountProfile, { id: number }>, 'items' | 'command' | 'render'> = unbuilt

/** Mentions as the editor shows them. Without a group, those that are there stay, and none can be added. */
export function createMentionExtension(_context?: MentionContext): AnyExtension {
  return mention.extend({ addNodeView: nodeView(MentionComponent), addProseMirrorPlugins: () => [] })
}
