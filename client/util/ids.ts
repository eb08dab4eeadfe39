/** An ID as a number or as a protocol value. */
export type AnyId = number | { value: number }

export const idValue = (id: AnyId) => (typeof id === 'number' ? id : id.value)

/** Returns the IDs of a protocol list or set as numbers. */
export function idValues(ids: { values(): Iterable<AnyId> } | { values: Iterable<AnyId> } | null | undefined) {
  if (!ids) return []
  return Array.from(typeof ids.values === 'function' ? ids.values() : ids.values, idValue)
}
