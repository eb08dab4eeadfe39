import { computed, type Ref, watch } from 'vue'
import type { Library } from '#client/model/creatables/library.ts'
import { useExperienceStore } from '#client/stores/experience.ts'
import { logError } from '#client/util/errors.ts'
import { filterMap } from '#client/util/lists.ts'

/** The experiences that a library holds, by their names. */
export function useLibraryExperiences(library: Readonly<Ref<Library | null>>) {
  const { ensureExperiences, getExperience } = useExperienceStore()
  const ids = computed(() => [...(library.value?.experiences.keys() ?? [])])
  /** The market brings only what is for sale. */
  watch(ids, missing => ensureExperiences(missing).catch(logError), { immediate: true })
  return computed(() =>
    filterMap(ids.value, getExperience)
      .filter(({ state }) => state.isActive)
      .sort((a, b) => a.name.localeCompare(b.name)),
  )
}
