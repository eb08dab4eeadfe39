import { findSuggestionMatch, type SuggestionOptions, type SuggestionProps, type Trigger } from '@tiptap/suggestion'
import { computed, shallowRef, unref, watch } from 'vue'
import type { AccountProfile } from '#client/model/account/profile.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { filterBySearch, filterMap } from '#client/util/lists.ts'
import { useEnsureProfiles } from '#ui/kit/profile/useEnsureProfiles.ts'
import { suggestionPopup } from '../commands/suggestionPopup.ts'
import { startsWithCJK } from '../model/cjk.ts'
import { NodeName } from '../model/names.ts'
import type { MentionContext } from './createMentionExtension.ts'
import MentionList from './MentionList.vue'

const MAX_OFFERED = 5

/** Finds a typed mention at the start of a word. Japanese keyboards type the full-width at sign. */
function findMention(given: Trigger) {
  const find = (char: string) => findSuggestionMatch({ ...given, char, allowedPrefixes: null })
  const match = find('@') ?? find('＠')
  const before = match && given.$position.doc.textBetween(match.range.from - 1, match.range.from)
  return !before?.trim() || startsWithCJK(before) ? match : null
}

/** Offers the members of a group while a name is typed after an at sign. */
export function useMentionSuggestion(context: MentionContext) {
  const { getProfile } = useAccountStore()
  const memberIds = computed(() => [...(unref(context)?.members.members.keys() ?? [])])
  useEnsureProfiles(memberIds)
  const matching = (query: string) =>
    filterBySearch(filterMap(memberIds.value, getProfile), query, ({ name }) => name).slice(0, MAX_OFFERED)

  const popup = suggestionPopup(MentionList)()
  const shown = shallowRef<SuggestionProps | null>(null)
  /** Adds members to the open list when their profiles load. */
  watch(
    () => shown.value && matching(shown.value.query),
    items => {
      if (items && shown.value!.editor.isFocused) popup.onUpdate?.({ ...shown.value!, items })
    },
  )
  return {
    findSuggestionMatch: findMention,
    items: ({ query }) => matching(query),
    command({ editor, range, props }) {
      editor.chain().focus().insertContentAt(range, { type: NodeName.Mention, attrs: props }).run()
    },
    render: () => ({
      ...popup,
      onUpdate(props) {
        shown.value = props
        popup.onUpdate?.(props)
      },
      onExit(props) {
        shown.value = null
        popup.onExit?.(props)
      },
    }),
  } satisfies Partial<SuggestionOptions<AccountProfile>>
}
