import { computed, nextTick, type Ref, ref, watch } from 'vue'
import { isGroup, type Owner } from '#client/model/owner.ts'
import { sendWithRetry } from '#client/requests/retry.ts'
import { afterInitialization } from '#client/stores/afterInitialization.ts'
import { useCommerceStore } from '#client/stores/commerce.ts'
import { useExperienceStore } from '#client/stores/experience.ts'
import { useGroupLibraryPermissions } from '#client/stores/group/permissions.ts'
import { logError } from '#client/util/errors.ts'
import { filterBySearch, filterMap } from '#client/util/lists.ts'
import { createInjectionContext } from '#ui/kit/base/injectionContext.ts'
import { useLoad } from '#ui/kit/forms/useSubmission.ts'

/**
 * Returns the user's permissions for a library. In their own library, users have all permissions; in a group's, those
 * of their role.
 */
export function useLibraryPermissions(entity: Readonly<Ref<Owner | null>>) {
  const inGroup = useGroupLibraryPermissions(computed(() => (isGroup(entity.value) ? entity.value : null)))
  const permission = (name: keyof typeof inGroup) => computed(() => !isGroup(entity.value) || inGroup[name].value)
  return {
    canAuditLibraries: permission('canAuditLibraries'),
    canCreateLibraries: permission('canCreateLibraries'),
    canEditLibraries: permission('canEditLibraries'),
    canTransferLibraries: permission('canTransferLibraries'),
    canViewLibraries: permission('canViewLibraries'),
  }
}

/** Provides the library of the page's account or group. Creates a missing library if the user has the permission. */
function createLibraryContext(creatingEntity: Readonly<Ref<Owner | null>>) {
  const [commerce, experiences] = [useCommerceStore(), useExperienceStore()]
  const permissions = useLibraryPermissions(creatingEntity)
  const { load, loading, loadError } = useLoad({ alertOnError: true })

  const library = computed(() => commerce.getEntityLibrary(creatingEntity.value))
  const hasLibrary = computed(() => creatingEntity.value?.libraryId != null)
  const query = ref('')
  /** Loads all experiences of the library, since the marketplace only loads those for sale. */
  watch(
    () => [...(library.value?.experiences.keys() ?? [])],
    ids => experiences.ensureExperiences(ids).catch(logError),
    { immediate: true },
  )
  const libraryExperiences = computed(() =>
    filterMap(library.value?.experiences.keys() ?? [], experiences.getExperience)
      .filter(({ state }) => state.isActive)
      .sort((a, b) => a.name.localeCompare(b.name)),
  )
  const filteredLibraryExperiences = computed(() =>
    filterBySearch(libraryExperiences.value, query.value, ({ name }) => name),
  )

  /**
   * Owners for whom a library was created. The change that sets `libraryId` can arrive after the library, and must not
   * lead to a second one.
   */
  const provided = new WeakSet<Owner>()
  async function provideLibrary() {
    const owner = creatingEntity.value
    if (!owner || library.value) return
    if (owner.libraryId !== null) {
      if (permissions.canViewLibraries.value) await commerce.ensureEntityLibrary(owner)
    } else if (permissions.canCreateLibraries.value && !provided.has(owner)) {
      provided.add(owner)
      await sendWithRetry(
        () => commerce.createLibrary(owner),
        () => owner.libraryId !== null,
      )
    }
  }
  async function open() {
    if (commerce.initialized && library.value) return
    await load(() =>
      afterInitialization(async () => {
        await commerce.initialize()
        await nextTick()
        await provideLibrary()
      }),
    )
  }
  let opening = Promise.resolve()
  watch(
    [
      creatingEntity,
      () => creatingEntity.value?.libraryId,
      permissions.canCreateLibraries,
      permissions.canViewLibraries,
    ],
    () => {
      opening = opening.then(open)
    },
    { immediate: true },
  )

  return {
    ...permissions,
    creatingEntity,
    library,
    hasLibrary,
    libraryExperiences,
    filteredLibraryExperiences,
    query,
    loading,
    loadError,
  }
}
export const useLibraryContext = createInjectionContext('Library', createLibraryContext)
