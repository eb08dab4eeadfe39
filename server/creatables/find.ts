import type * as P from '#protocol'
import { listedIds } from '../boundary.ts'
import type { Call } from '../calls/handler.ts'
import { refuse } from '../refusal.ts'
import { type Creatable, type Kind, kinds, type ListOf, tableOf } from './kinds.ts'
import { canActFor, isSameOwner } from './owners.ts'

export const isActive = ({ state }: Pick<Creatable, 'state'>) =>
  (state as P.Common.State | undefined)?.is !== 'Inactive'
export const isPublic = (entity: Creatable) => !!entity.visibility?.IsOfKind('Public') && isActive(entity)

const isOwn = (call: Call, kind: Kind, { creator }: Creatable, accountId: number) =>
  !!creator && canActFor(call, accountId, creator, `${kind}View`)

/** Returns whether an account has a license for a creation, which it can then see even after the sale has ended. */
function isLicensed({ data }: Call, { id }: Creatable, accountId: number) {
  const libraryId = data.accounts.get(accountId)?.libraryId
  return !!libraryId && !!id && !!data.libraries.get(libraryId.value)?.licenses?.creationIds?.has(id)
}

export const isVisible = (call: Call, kind: Kind, entity: Creatable, accountId = call.caller().accountId) =>
  isPublic(entity) ||
  isOwn(call, kind, entity, accountId) ||
  (kind === 'Creation' && isLicensed(call, entity, accountId))

/**
 * Returns the requested entities that the caller may see: those with the listed IDs, all of one owner, or all public
 * ones. Requests for all libraries or wallets return only the caller's own.
 */
export function find<K extends Kind>(kind: K, { boundary, creator }: P.Auth.CreatableRequest, call: Call): ListOf<K> {
  const { accountId } = call.caller()
  const table = tableOf(call, kind)
  const found: Creatable[] = []

  if (boundary?.IsOfKind('All')) {
    const isPersonal = kind === 'Library' || kind === 'Wallet'
    for (const [, entity] of table.range()) {
      if (
        creator
          ? isSameOwner(entity.creator, creator) && isVisible(call, kind, entity)
          : isPersonal
            ? isOwn(call, kind, entity, accountId)
            : isPublic(entity)
      )
        found.push(entity)
    }
  } else {
    if (!boundary?.IsOfKind('At') && !boundary?.IsOfKind('Random'))
      throw refuse.usage('The request must be for all, for one or for a list of ids')
    for (const id of listedIds(boundary)) {
      const entity = table.get(id)
      if (entity && (!creator || isSameOwner(entity.creator, creator)) && isVisible(call, kind, entity))
        found.push(entity)
    }
  }
  return new kinds[kind].List(found as never) as ListOf<K>
}
