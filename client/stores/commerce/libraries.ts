import { computed, watch } from 'vue'
import * as P from '#protocol'
import { getRequester } from '../../identity/requester.ts'
import type { Account } from '../../model/account/account.ts'
import { assertIsQualifiedLibrary, Library } from '../../model/creatables/library.ts'
import { creatorOf, type Owner } from '../../model/owner.ts'
import { BoundaryBuilder } from '../../requests/boundary.ts'
import { LocatedError } from '../../util/errors.ts'
import type { AnyId } from '../../util/ids.ts'
import { filterMap } from '../../util/lists.ts'
import { useAccountStore } from '../account.ts'
import { creatableRequest, entityStore, setAll } from '../entityStore.ts'
import { useGroupStore } from '../group.ts'
import { read } from '../../requests/retry.ts'

export function libraryStorePart() {
  const { map: libraries, ops } = entityStore('Library', {
    check: assertIsQualifiedLibrary,
    model: Library,
    create: 'drop',
  })
  const getEntityLibrary = (owner: Owner | null): Library | null =>
    owner?.libraryId == null ? null : ops.getLibrary(owner.libraryId)

  /**
   * IDs of the group libraries that the user may see. The store removes a library that leaves this set, since the
   * server no longer sends its changes.
   */
  const ofGroups = computed(() => {
    const { getGroup } = useGroupStore()
    const visibleTo = ({ id, groupIds }: Account) =>
      filterMap(groupIds, groupId => {
        const group = getGroup(groupId)
        return group?.members.canViewLibraries(id) ? group.libraryId : null
      })
    return new Set([...useAccountStore().myAccounts.values()].flatMap(visibleTo))
  })
  watch(ofGroups, (visible, before) => {
    for (const id of before) if (!visible.has(id)) libraries.delete(id)
  })

  async function createLibrary(owner: Owner): Promise<Library> {
    const { ChangeLibraryInput, LibraryChange, Library: Record } = P.Commerce
    const { change } = await P.CommerceChangeLibrary(
      new ChangeLibraryInput({
        change: LibraryChange.Create(new Record({ creator: creatorOf(owner) })),
        libraryId: new P.Id.LibraryId(0),
        requester: getRequester(),
      }),
    )
    if (!change?.IsOfKind('Create'))
      throw new LocatedError('Library/createLibrary', 'No library create event was returned.')
    return ops.setLibrary(change.value)
  }

  async function request(owner: Owner | undefined, boundary: P.Data.Boundary) {
    return setAll((await read(P.CommerceGetLibraries, creatableRequest(boundary, owner))).values, ops.setLibrary)
  }
  const requestLibraries = (ids: Iterable<AnyId>): Promise<Library[]> => request(undefined, BoundaryBuilder.Random(ids))
  async function requestMyLibraries(): Promise<Library[]> {
    const { activeAccount } = useAccountStore()
    return activeAccount ? request(activeAccount, BoundaryBuilder.All()) : []
  }
  async function ensureEntityLibrary(owner: Owner | null): Promise<Library[]> {
    if (!owner || owner.libraryId === null) return []
    const held = getEntityLibrary(owner)
    return held ? [held] : request(owner, BoundaryBuilder.Random([owner.libraryId]))
  }
  const ensureMyLibraries = () => ensureEntityLibrary(useAccountStore().activeAccount)
  return {
    libraries,
    ...ops,
    getEntityLibrary,
    createLibrary,
    ensureEntityLibrary,
    ensureMyLibraries,
    requestLibraries,
    requestMyLibraries,
  }
}
