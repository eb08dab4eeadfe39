import { reactive, toRaw } from 'vue'
import * as P from '#protocol'

/**
 * Copies the values of a new model into the existing one, so that components can keep their references to the model and
 * its parts. Writes changed values only, since a baseline contains thousands of unchanged models.
 */
export function updateInPlace<M extends object>(current: M, next: M): M {
  const [model, values] = [toRaw(current), toRaw(next)]
  for (const field of Object.keys(values) as (keyof M)[]) {
    const value = updatedValue(model[field], values[field])
    if (value !== model[field]) (reactive(model) as M)[field] = value
  }
  return current
}

/** Returns the existing value if it equals the new one or can be updated in place, otherwise the new one. */
function updatedValue<V>(current: V, next: V): V {
  if (current instanceof Map && next instanceof Map) return updateEntries(current, next)
  if (!isObject(current) || !isObject(next) || current.constructor !== next.constructor) return next
  if (current instanceof P.TorvelRuntime.Type) return P.TorvelRuntime.same(current, next) ? current : next
  if (current instanceof Date) return Number(current) === Number(next) ? current : next
  return current instanceof Set || Array.isArray(current) ? next : updateInPlace(current, next)
}
const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

/** Updates the entries of a map, including their order, and removes entries that the new map doesn't have. */
function updateEntries<M extends Map<unknown, unknown>>(current: M, next: M): M {
  const entries = Array.from(next, ([key, value]) => [key, updatedValue(current.get(key), value)] as const)
  const keys = [...current.keys()]
  if (keys.length !== entries.length || entries.some(([key], at) => key !== keys[at])) reactive(current).clear()
  for (const [key, value] of entries)
    if (!current.has(key) || current.get(key) !== value) reactive(current).set(key, value)
  return current
}
