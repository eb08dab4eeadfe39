import type * as P from '#protocol'
import { type AnyId, idValue, idValues } from '../../util/ids.ts'

/** The accounts and groups that an account has blocked. */
export class BlockedEntities {
  blockedAccountIds: Set<number>
  blockedGroupIds: Set<number>
  constructor({ blocked }: P.Account.Account) {
    this.blockedAccountIds = new Set(idValues(blocked?.accountIds))
    this.blockedGroupIds = new Set(idValues(blocked?.groupIds))
  }
  applyBlockedAccount(id: AnyId) {
    this.blockedAccountIds.add(idValue(id))
  }
  applyBlockedGroup(id: AnyId) {
    this.blockedGroupIds.add(idValue(id))
  }
  applyUnblockedAccount(id: AnyId) {
    this.blockedAccountIds.delete(idValue(id))
  }
  applyUnblockedGroup(id: AnyId) {
    this.blockedGroupIds.delete(idValue(id))
  }
  hasBlockedAccount(id: AnyId) {
    return this.blockedAccountIds.has(idValue(id))
  }
  hasBlockedGroup(id: AnyId) {
    return this.blockedGroupIds.has(idValue(id))
  }
}
