// biome-ignore lint/complexity/noBannedTypes: any class will do
type Class<T> = Function & { prototype: T }

/** Also true for a class of the same name, as there may be two after a hot reload. Built pages keep the names. */
export function isInstanceOf<T>(value: unknown, wanted: Class<T>): value is T {
  return value != null && (value instanceof wanted || value.constructor?.name === wanted.name)
}
