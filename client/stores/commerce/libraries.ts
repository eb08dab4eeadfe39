import { assertIsQualifiedLibrary, Library } from '../../model/creatables/library.ts'
import type { Owner } from '../../model/owner.ts'
import { unbuilt } from '../../unbuilt.ts'
import { entityStore } from '../core.ts'

export function libraryStorePart() {
  const { map: libraries, ops } = entityStore('Library', {
    check: assertIsQualifiedLibrary,
    model: Library,
    create: 'drop',
  })
  const getEntityLibrary = (owner: Owner | null): Library | null =>
    owner?.libraryId == null ? null : ops.getLibrary(owner.libraryId)
  const createLibrary: (owner: Owner) => Promise<Library> = unbuilt
  const ensureMyLibraries: () => Promise<Library[]> = unbuilt
  const requestMyLibraries: () => Promise<Library[]> = unbuilt
  return { libraries, ...ops, getEntityLibrary, createLibrary, ensureMyLibraries, requestMyLibraries }
}
