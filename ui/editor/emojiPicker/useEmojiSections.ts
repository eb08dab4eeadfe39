import { computed, type Ref, ref, watch } from 'vue'
import { STANDARD_REACTABLES_IDS } from '#client/stores/reactables/standard.ts'
import { useReactablesStore } from '#client/stores/reactables.ts'
import { logError } from '#client/util/errors.ts'
import { idValues } from '#client/util/ids.ts'
import { filterMap } from '#client/util/lists.ts'
import { useCreatingEntity } from '#ui/kit/group/useCreatingEntity.ts'
import { emojiSections } from './sections.ts'

/** Returns the available emojis that are loaded, and loads the others. */
export function useEmojiSections(search: Ref<string>) {
  const store = useReactablesStore()
  const { accountStore, creatingEntity } = useCreatingEntity()
  const packIds = computed(() => [
    ...idValues(STANDARD_REACTABLES_IDS),
    ...(creatingEntity.value?.creatables.reactablesIds ?? []),
  ])
  const isLoading = ref(false)
  watch(
    creatingEntity,
    async () => {
      isLoading.value = true
      await store.ensureReactablesAndEmojis(packIds.value).catch(logError)
      isLoading.value = false
    },
    { immediate: true },
  )

  const packs = computed(() =>
    filterMap(creatingEntity.value ? packIds.value : [], store.getReactables).map(reactables => ({
      reactables,
      emojis: Array.from(reactables.emojiIds, store.getEmoji),
    })),
  )
  const recent = computed(() => (accountStore.activeAccount?.recentEmojiIds ?? []).map(store.getEmoji))
  const sections = computed(() =>
    emojiSections({ recent: recent.value, packs: packs.value, search: search.value }).entries(),
  )
  return { sections, isLoading }
}
