import { reactive } from 'vue'
import * as P from '#protocol'
import { getRequester } from '../identity/requester.ts'
import { creatorOf, type Owner } from '../model/owner.ts'
import { updateInPlace } from '../model/updateInPlace.ts'
import { BoundaryBuilder } from '../requests/boundary.ts'
import { LocatedError } from '../util/errors.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { filterMap } from '../util/lists.ts'

interface Change {
  readonly is: string
  value: unknown
}
interface Model<C> {
  readonly id: number
  applyChange(change: C): void
}

interface EntitySpec<R, M> {
  /** Throws if a record lacks a field that the model requires. */
  check(record: R): void
  model: new (record: any) => M
  /** Whether a `Create` change adds a new entity to the store or is ignored. */
  create: 'store' | 'drop'
}
type EntityStore<S extends string, R, M, C> = { map: Map<number, M> } & {
  ops: Record<`get${S}`, (id: AnyId) => M | null> &
    Record<`set${S}`, (record: R) => M> &
    Record<`apply${S}Change`, (id: AnyId, change: C) => void>
}

/** Creates a map of models of one kind, keyed by ID, with the operations `getX`, `setX` and `applyXChange`. */
export function entityStore<S extends string, R, M extends Model<any>>(
  name: S,
  { check, model, create }: EntitySpec<R, M>,
): EntityStore<S, R, M, Parameters<M['applyChange']>[0]> {
  const map = reactive(new Map()) as Map<number, M>
  const get = (id: AnyId) => map.get(idValue(id)) ?? null
  function set(record: R) {
    check(record)
    return upsertModel(map, new model(record))
  }
  function apply(id: AnyId, change: Change) {
    if (change.is === 'Create' && create === 'store') set(change.value as R)
    else get(id)?.applyChange(change)
  }
  return { map, ops: { [`get${name}`]: get, [`set${name}`]: set, [`apply${name}Change`]: apply } as any }
}

/**
 * Stores a model. If the map has one with the same ID, updates that one in place, since components may be showing it.
 */
export function upsertModel<M extends { readonly id: number }>(map: Map<number, M>, model: M): M {
  const existing = map.get(model.id)
  if (existing) return updateInPlace(existing, model)
  map.set(model.id, model)
  return map.get(model.id)!
}

/** Returns the ID and the change of an event, or throws an error with the location if either is missing. */
export function requireIdAndChange<E extends { change?: unknown }, F extends keyof E>(
  event: E,
  idField: F,
  location: string,
  message = 'Returned event lacks expected data.',
): { id: NonNullable<E[F]>; change: NonNullable<E['change']> } {
  const { [idField]: id, change } = event
  if (id == null || change == null) throw new LocatedError(location, message)
  return { id, change }
}

/** Stores all records. Either logs and skips invalid ones, or throws at the first one. */
export function setAll<R, M>(records: Iterable<R>, set: (record: R) => M, badRecord: 'skip' | 'stop' = 'skip'): M[] {
  const models: M[] = []
  for (const record of records)
    try {
      models.push(set(record))
    } catch (error) {
      if (badRecord === 'stop') throw error
      console.error(error)
    }
  return models
}

/** Creates a request for the entities of one owner, or of all users if there is no owner. */
export const creatableRequest = (boundary: P.Data.Boundary, owner?: Owner) =>
  new P.Auth.CreatableRequest({ boundary, creator: owner && creatorOf(owner), requester: getRequester() })

/** Returns the stored entities, followed by the missing ones, which it requests. */
export async function getOrRequest<M>(
  ids: Iterable<AnyId>,
  get: (id: AnyId) => M | null,
  request: (missing: AnyId[]) => Promise<M[]>,
): Promise<M[]> {
  const wanted = [...ids]
  const stored = filterMap(wanted, get)
  const missing = wanted.filter(id => !get(id))
  return missing.length ? [...stored, ...(await request(missing))] : stored
}

type Requests<S extends string, M> = Record<`request${S}` | `ensure${S}`, (ids: Iterable<AnyId>) => Promise<M[]>>

/**
 * Creates the operations `requestXs`, which requests all the given IDs, and `ensureXs`, which requests only missing
 * ones.
 */
export function entityRequests<S extends string, R, M>(
  names: S,
  {
    ask,
    get,
    set,
    badRecord,
  }: {
    ask(boundary: P.Data.Boundary): Promise<{ values: Iterable<R> }>
    get(id: AnyId): M | null
    set(record: R): M
    badRecord?: 'skip' | 'stop'
  },
): Requests<S, M> {
  const request = async (ids: Iterable<AnyId>) =>
    setAll((await ask(BoundaryBuilder.Random(ids))).values, set, badRecord)
  const ensure = async (ids: Iterable<AnyId>) => {
    const missing = [...ids].filter(id => !get(id))
    return missing.length ? request(missing) : []
  }
  return { [`request${names}`]: request, [`ensure${names}`]: ensure } as Requests<S, M>
}
