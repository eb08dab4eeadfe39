export function filterMap<T, R>(items: Iterable<T>, transform: (item: T) => R | null | undefined): R[] {
  return Array.from(items, transform).filter(result => result != null)
}

const contains = (text: string, query: string) => text.toLowerCase().includes(query)

/** Returns the items with a text that matches the query. Trims the query: many keyboards add a space after a word. */
export function filterBySearch<T>(
  items: Iterable<T>,
  query: string,
  texts: (item: T) => string | string[],
  matches: (text: string, query: string) => boolean = contains,
): T[] {
  const all = Array.isArray(items) ? (items as T[]) : [...items]
  if (!query) return all
  const lower = (query.trim() || query).toLowerCase()
  return all.filter(item => [texts(item)].flat().some(text => matches(text, lower)))
}

/** Returns the entries for the given keys, in the order of the keys. */
export function pick<K, T>(from: Map<K, T>, keys: Iterable<K>) {
  const picked = new Map<K, T>()
  for (const key of keys) if (from.has(key)) picked.set(key, from.get(key)!)
  return picked
}
