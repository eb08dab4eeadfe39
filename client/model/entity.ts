import * as P from '#protocol'
import { isInstanceOf } from '../util/classes.ts'
import { LocatedError } from '../util/errors.ts'
import { idValue } from '../util/ids.ts'

declare module '@vue/reactivity' {
  /** The types of stores leave these classes as they are. */
  interface RefUnwrapBailTypes {
    protocol: P.TorvelRuntime.Type
    model: { readonly torvelId: unknown }
  }
}

// ---- Changes: one arm for each kind of a union

/** A union of the protocol, as far as its kinds matter. */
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
/** What each kind of a change does to a model. The type asks for all of them. */
export type Arms<M, U extends Matchable> = { [K in keyof Handlers<U>]: (model: M, value: Payload<U, K>) => void }

export function applyArm<M, U extends Matchable>(model: M, arms: Arms<M, U>, change: U) {
  const arm = arms[change.is as keyof Handlers<U>] as ((model: M, value: unknown) => void) | undefined
  if (!arm) throw new TypeError('Invalid kind')
  arm(model, change.value)
}

/** The field becomes the change's text, number or flag. */
export const plain =
  <K extends string, V>(field: K) =>
  (model: { [P in K]: V }, change: { value: V }) => {
    model[field] = change.value as (typeof model)[K]
  }
/** The field becomes the change's protocol value itself. */
export const whole =
  <K extends string, V>(field: K) =>
  (model: { [P in K]: V | null }, change: V) => {
    model[field] = change as (typeof model)[K]
  }
/** The field's value object takes the change. */
export const update =
  <K extends string, V>(field: K) =>
  (model: { [P in K]: { update(value: V): void } }, change: V) =>
    model[field].update(change)
/** An id enters or leaves the field's set. */
export const entries =
  <K extends string>(field: K) =>
  (model: { [P in K]: Set<number> }, change: P.Common.EntryChange) =>
    applyEntryChange(model[field], change)

export const ignore = () => {}
export const refuse = (location: string, message: string) => () => {
  throw new LocatedError(location, message)
}

export function applyEntryChange(ids: Set<number>, change: P.Common.EntryChange) {
  if (change.IsOfKind('Insert')) ids.add(idValue(change.value))
  else ids.delete(idValue(change.value))
}

// ---- Records: what must be there before a model is built

export type Qualified<R, F extends keyof R> = R & { [K in F]-?: NonNullable<R[K]> }
export type RecordCheck<R, F extends keyof R> = (record: R) => asserts record is Qualified<R, F>

/** Give the result its type where it is declared: `const check: RecordCheck<…> = recordCheck(…)`. */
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

/** Anything with an id of the protocol. */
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

/** A model as an attachment to something else. */
export function attachment(target: P.Attachment.AttachmentTarget, label = P.Attachment.AttachmentLabel.None()) {
  return new P.Attachment.Attachment(label, target)
}
