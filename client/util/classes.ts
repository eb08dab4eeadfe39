// biome-ignore lint/complexity/noBannedTypes: any class will do
type Class<T> = Function & { prototype: T }

/** Also accepts another class of the same name, since a hot reload can create one. Builds keep the names of classes. */
export function isInstanceOf<T>(value: unknown, wanted: Class<T>): value is T {
  return value != null && (value instanceof wanted || value.constructor?.name === wanted.name)
}
