import type * as P from '#protocol'
import { type AnyId, idValue } from '../../util/ids.ts'

/** The default library and wallet of an account, and of each of its groups. */
export class AccountDefaults {
  defaultLibraryId: number | null
  defaultWalletId: number | null
  groupLibraryIds = new Map<number, number>()
  groupWalletIds = new Map<number, number>()
  constructor({ defaults, groups }: P.Account.Account) {
    this.defaultLibraryId = defaults?.libraryId?.value ?? null
    this.defaultWalletId = defaults?.walletId?.value ?? null
    for (const [groupId, preferences] of groups ?? []) this.mergeGroupDefaults(groupId, preferences.defaults)
  }
  /** Updates the given defaults and keeps the others. */
  mergeGroupDefaults(groupId: AnyId, defaults?: P.Account.Defaults) {
    if (defaults?.libraryId) this.updateGroupDefaultLibraryId(groupId, defaults.libraryId)
    if (defaults?.walletId) this.updateGroupDefaultWalletId(groupId, defaults.walletId)
  }
  getGroupDefaultLibraryId(groupId: AnyId) {
    return this.groupLibraryIds.get(idValue(groupId)) ?? null
  }
  getGroupDefaultWalletId(groupId: AnyId) {
    return this.groupWalletIds.get(idValue(groupId)) ?? null
  }
  updateDefaultLibraryId(id: AnyId) {
    this.defaultLibraryId = idValue(id)
  }
  updateDefaultWalletId(id: AnyId) {
    this.defaultWalletId = idValue(id)
  }
  updateGroupDefaultLibraryId(groupId: AnyId, id: AnyId | null) {
    setOrDelete(this.groupLibraryIds, groupId, id)
  }
  updateGroupDefaultWalletId(groupId: AnyId, id: AnyId | null) {
    setOrDelete(this.groupWalletIds, groupId, id)
  }
}

function setOrDelete(map: Map<number, number>, groupId: AnyId, id: AnyId | null) {
  if (id === null) map.delete(idValue(groupId))
  else map.set(idValue(groupId), idValue(id))
}
