import { defineStore } from 'pinia'
import * as P from '#protocol'
import { getRequester } from '../identity/requester.ts'
import type { AnyId } from '../util/ids.ts'
import { useAccountStore } from './account.ts'

export const useModerationStore = defineStore('moderation', () => {
  const isBlocked = (accountId: AnyId): boolean =>
    useAccountStore().activeAccount?.blocked.hasBlockedAccount(accountId) ?? false

  /** Blocks or unblocks an account or a group. Ignores other entities, which can't be blocked. */
  async function changeBlocked(entity: P.Moderation.Entity, entry: 'Insert' | 'Remove') {
    const { BlockedChange, AccountChange } = P.Account
    const change = P.Common.EntryChange[entry](new P.Data.ValueId(entity.value.value))
    const blocked = entity.Match({
      AccountId: () => BlockedChange.AccountIds(change),
      GroupId: () => BlockedChange.GroupIds(change),
      CatalogId: () => null,
      CreationId: () => null,
    })
    if (blocked) await useAccountStore().updateAccount(AccountChange.Blocked(blocked))
  }
  const block = (entity: P.Moderation.Entity): Promise<void> => changeBlocked(entity, 'Insert')
  const unblock = (entity: P.Moderation.Entity): Promise<void> => changeBlocked(entity, 'Remove')

  async function report(
    entity: P.Moderation.Entity,
    location: P.Moderation.Location,
    reason: P.Moderation.Reason,
    comment?: string,
  ): Promise<void> {
    const given = comment ? new P.TorvelRuntime.TorvelString(comment) : undefined
    const report = new P.Moderation.Report({ comment: given, entity, location, reason })
    await P.AccountReport(new P.Account.ReportInput({ report, requester: getRequester() }))
  }
  return { isBlocked, block, unblock, report, $reset() {} }
})
