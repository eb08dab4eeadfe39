import { defineStore } from 'pinia'
import type * as P from '#protocol'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import { useAccountStore } from './account.ts'

export const useModerationStore = defineStore('moderation', () => {
  const isBlocked = (accountId: AnyId): boolean =>
    useAccountStore().activeAccount?.blocked.hasBlockedAccount(accountId) ?? false
  const block: (entity: P.Moderation.Entity) => Promise<void> = unbuilt
  const unblock: (entity: P.Moderation.Entity) => Promise<void> = unbuilt
  const report: (
    entity: P.Moderation.Entity,
    location: P.Moderation.Location,
    reason: P.Moderation.Reason,
    comment?: string,
  ) => Promise<void> = unbuilt
  return { isBlocked, block, unblock, report, $reset() {} }
})
