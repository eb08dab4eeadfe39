import { ChangeKind, TorvelRuntime } from '#protocol'
import type { Account, Group } from '#protocol'

type Union = TorvelRuntime.TorvelUnion<Record<string, unknown>>

/** Joins the kinds on the way to what changes, as in `ChatMessageReactionInsert`, as far as the catalogue goes. */
function nameIn(catalogue: { TorvelKind: object }, change: unknown) {
  let path = ''
  let found: string | undefined
  while (change instanceof TorvelRuntime.TorvelUnion) {
    const { is, value } = change as Union
    if (is !== 'Messages') path += is
    if (path in catalogue.TorvelKind) found = path
    change = value instanceof TorvelRuntime.TorvelUnion ? value : (value as { change?: unknown }).change
  }
  return found
}

/** What the catalogue calls a change of an account; notification preferences are kept by these kinds. */
export function accountChangeKind(change: Account.AccountChange) {
  const name = nameIn(ChangeKind.AccountChangeKind, change)
  return name === undefined ? undefined : ChangeKind.AccountChangeKind[name as 'Create']()
}

/** What the catalogue calls a change of a group. */
export function groupChangeKind(change: Group.GroupChange) {
  const name = nameIn(ChangeKind.GroupChangeKind, change)
  return name === undefined ? undefined : ChangeKind.GroupChangeKind[name as 'Create']()
}
