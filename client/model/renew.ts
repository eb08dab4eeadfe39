import { reactive, toRaw } from 'vue'
import * as P from '#protocol'

/**
 * Copies the values of a new model into the existing one, so that components can keep their references to the model and
 * its parts. Writes changed values only, since a baseline contains thousands of unchanged models.
 */
export function renew<M extends object>(held: M, read: M): M {
  const [model, next] = [toRaw(held), toRaw(read)]
  for (const field of Object.keys(next) as (keyof M)[]) {
    const value = renewed(model[field], next[field])
    if (value !== model[field]) (reactive(model) as M)[field] = value
  }
  return held
}

/** Returns the existing value if it equals the new one or can be updated in place, otherwise the new one. */
function renewed<V>(held: V, read: V): V {
  if (held instanceof Map && read instanceof Map) return renewEntries(held, read)
  if (!isObject(held) || !isObject(read) || held.constructor !== read.constructor) return read
  if (held instanceof P.TorvelRuntime.Type) return P.TorvelRuntime.same(held, read) ? held : read
  if (held instanceof Date) return Number(held) === Number(read) ? held : read
  return held instanceof Set || Array.isArray(held) ? read : renew(held, read)
}
const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

/** Updates the entries of a map, including their order, and removes entries that the new map doesn't have. */
function renewEntries<M extends Map<unknown, unknown>>(held: M, read: M): M {
  const entries = Array.from(read, ([key, value]) => [key, renewed(held.get(key), value)] as const)
  const keys = [...held.keys()]
  if (keys.length !== entries.length || entries.some(([key], at) => key !== keys[at])) reactive(held).clear()
  for (const [key, value] of entries) if (!held.has(key) || held.get(key) !== value) reactive(held).set(key, value)
  return held
}
