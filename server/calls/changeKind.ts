import { ChangeKind, TorvelRuntime } from '#protocol'
import type { Account, Group } from '#protocol'

type Union = TorvelRuntime.TorvelUnion<Record<string, unknown>>

/**
 * Joins the names of a change's nested kinds, as in `ChatMessageReactionInsert`. Returns the longest such name in the
 * catalog.
 */
function nameIn(catalog: { TorvelKind: object }, change: unknown) {
  let path = ''
  let found: string | undefined
  while (change instanceof TorvelRuntime.TorvelUnion) {
    const { is, value } = change as Union
    if (is !== 'Messages') path += is
    if (path in catalog.TorvelKind) found = path
    change = value instanceof TorvelRuntime.TorvelUnion ? value : (value as { change?: unknown }).change
  }
  return found
}

/** Returns the catalog's kind for a change of an account. Notification preferences are keyed by these kinds. */
export function accountChangeKind(change: Account.AccountChange) {
  const name = nameIn(ChangeKind.AccountChangeKind, change)
  return name === undefined ? undefined : ChangeKind.AccountChangeKind[name as 'Create']()
}

/** Returns the catalog's kind for a change of a group. */
export function groupChangeKind(change: Group.GroupChange) {
  const name = nameIn(ChangeKind.GroupChangeKind, change)
  return name === undefined ? undefined : ChangeKind.GroupChangeKind[name as 'Create']()
}
