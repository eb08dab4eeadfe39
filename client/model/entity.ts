import * as P from '#protocol'
import { isInstanceOf } from '../util/classes.ts'
import { LocatedError } from '../util/errors.ts'
import { idValue } from '../util/ids.ts'

declare module '@vue/reactivity' {
  /** Keeps Vue from unwrapping these classes in the types of stores. */
  interface RefUnwrapBailTypes {
    protocol: P.TorvelRuntime.Type
    model: { readonly torvelId: unknown }
  }
}

// ---- Changes: a handler for each kind of a union

/** The part of a protocol union that is needed to handle its kinds. */
interface Matchable {
  readonly is: string
  value: unknown
  Match(on: any): unknown
}
type Handlers<U extends Matchable> = Parameters<U['Match']>[0]
export type Payload<U extends Matchable, K extends keyof Handlers<U>> = Handlers<U>[K] extends (
  value: infer V,
) => unknown
  ? V
  : never
/** Functions that apply each kind of a change to a model. The type requires one for every kind. */
export type ChangeHandlers<M, U extends Matchable> = {
  [K in keyof Handlers<U>]: (model: M, value: Payload<U, K>) => void
}

export function applyChangeHandler<M, U extends Matchable>(model: M, handlers: ChangeHandlers<M, U>, change: U) {
  const handler = handlers[change.is as keyof Handlers<U>] as ((model: M, value: unknown) => void) | undefined
  if (!handler) throw new TypeError('Invalid kind')
  handler(model, change.value)
}

/** Sets a field to the string, number or boolean of the change. */
export const setValue =
  <K extends string, V>(field: K) =>
  (model: { [P in K]: V }, change: { value: V }) => {
    model[field] = change.value as (typeof model)[K]
  }
/** Sets a field to the change itself, as a protocol value. */
export const setProtocolValue =
  <K extends string, V>(field: K) =>
  (model: { [P in K]: V | null }, change: V) => {
    model[field] = change as (typeof model)[K]
  }
/** Passes the change to the `update` method of a field. */
export const update =
  <K extends string, V>(field: K) =>
  (model: { [P in K]: { update(value: V): void } }, change: V) =>
    model[field].update(change)
/** Adds an ID to the set in a field, or removes it. */
export const updateIdSet =
  <K extends string>(field: K) =>
  (model: { [P in K]: Set<number> }, change: P.Common.EntryChange) =>
    applyEntryChange(model[field], change)

export const ignore = () => {}
export const throwOnChange = (location: string, message: string) => () => {
  throw new LocatedError(location, message)
}

export function applyEntryChange(ids: Set<number>, change: P.Common.EntryChange) {
  if (change.IsOfKind('Insert')) ids.add(idValue(change.value))
  else ids.delete(idValue(change.value))
}

// ---- Records: fields that a model requires

export type Qualified<R, F extends keyof R> = R & { [K in F]-?: NonNullable<R[K]> }
export type RecordCheck<R, F extends keyof R> = (record: R) => asserts record is Qualified<R, F>

/** Returns an assertion of the required fields. Declare its type: `const check: RecordCheck<…> = recordCheck(…)`. */
export function recordCheck<R, F extends keyof R>(
  name: string,
  fields: readonly F[],
  message = `${name} lacks required fields.`,
): RecordCheck<R, F> {
  return record => {
    if (fields.some(field => record[field] == null)) throw new LocatedError(`assertIsQualified${name}`, message)
  }
}

// ---- Entities

/** A model with a protocol ID. */
export abstract class EntityModel<Id extends { value: number }> {
  readonly torvelId: Id
  constructor(id: Id) {
    this.torvelId = id
  }
  get id() {
    return this.torvelId.value
  }
  equals(other: unknown) {
    return isInstanceOf<EntityModel<Id>>(other, this.constructor) && other.id === this.id
  }
}

/** Creates an attachment that refers to the target. */
export function attachment(target: P.Attachment.AttachmentTarget, label = P.Attachment.AttachmentLabel.None()) {
  return new P.Attachment.Attachment(label, target)
}
