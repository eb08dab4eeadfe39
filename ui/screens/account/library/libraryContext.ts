import { computed, type ComputedRef, type Ref } from 'vue'
import type { Experience } from '#client/model/creatables/experience.ts'
import type { Library } from '#client/model/creatables/library.ts'
import { isGroup, type Owner } from '#client/model/owner.ts'
import { useGroupLibraryPermissions } from '#client/stores/groupPermissions.ts'
import { createInjectionContext } from '#ui/kit/index.ts'
import { unbuilt } from '../../../unbuilt.ts'

/** In their own library everybody may do everything; in a group's, what their role says. */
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

export interface LibraryContext extends ReturnType<typeof useLibraryPermissions> {
  creatingEntity: ComputedRef<Owner | null>
  library: ComputedRef<Library | null>
  hasLibrary: ComputedRef<boolean>
  libraryExperiences: ComputedRef<Experience[]>
  filteredLibraryExperiences: ComputedRef<Experience[]>
  query: Ref<string>
  loading: Readonly<Ref<boolean>>
  loadError: Readonly<Ref<string | null>>
}
const createContext: () => LibraryContext = unbuilt

export const useLibraryContext = createInjectionContext('Library', createContext)
