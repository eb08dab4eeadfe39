/** An id as a plain number or as the protocol's value. */
export type AnyId = number | { value: number }

export const idValue = (id: AnyId) => (typeof id === 'number' ? id : id.value)

/** The numbers of a protocol list or set of ids. */
export function idValues(ids: { values(): Iterable<AnyId> } | { values: Iterable<AnyId> } | null | undefined) {
  if (!ids) return []
  return Array.from(typeof ids.values === 'function' ? ids.values() : ids.values, idValue)
}
