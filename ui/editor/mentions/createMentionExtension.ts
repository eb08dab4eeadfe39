import type { AnyExtension } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { effectScope, isRef, type MaybeRef } from 'vue'
import type { Group } from '#client/model/group/group.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { getNumericNodeAttribute } from '../model/document.ts'
import { mention } from '../schema/inlineNodes.ts'
import MentionComponent from '../views/MentionComponent.vue'
import { nodeView } from '../views/nodeView.ts'
import { useMentionSuggestion } from './useMentionSuggestion.ts'

/** The group whose members can be mentioned. */
export type MentionContext = MaybeRef<Group | null | undefined>

/** Creates the extension for mentions. Without a group, existing mentions are shown, but none can be added. */
export function createMentionExtension(context?: MentionContext): AnyExtension {
  const { getProfile } = useAccountStore()
  const nameOf = ({ node }: { node: Node }) => `@${getProfile(getNumericNodeAttribute(node, 'id') ?? 0)?.name ?? ''}`
  /** Copied mentions contain the member's name, so that it appears wherever they are pasted. */
  const shown = mention.extend({ addNodeView: nodeView(MentionComponent) }).configure({
    renderText: nameOf,
    renderHTML: ({ node }) => ['span', { 'data-type': 'mention', 'data-id': node.attrs.id }, nameOf({ node })],
  })
  if (!context && !isRef(context)) return shown.extend({ addProseMirrorPlugins: () => [] })

  // The editor may be created long after the component, so the watchers get a scope that stops with the editor.
  const scope = effectScope()
  const suggestion = scope.run(() => useMentionSuggestion(context))!
  return shown.extend({ onDestroy: () => scope.stop() }).configure({ suggestion })
}
