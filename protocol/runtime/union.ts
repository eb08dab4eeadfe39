import type { Buffer } from './buffer.ts'
import { EMPTY, type TorvelEmpty } from './primitives.ts'
import { Type } from './type.ts'

/** A value of one of several kinds, with a payload. `Kinds` maps the names of the kinds to their payload types. */
export abstract class TorvelUnion<Kinds extends object> extends Type {
  declare kind: number
  declare value: Kinds[keyof Kinds]
  constructor(kind: number, value: Kinds[keyof Kinds]) {
    super()
    this.kind = kind
    this.value = value
  }
  private get kinds() {
    return (this.constructor as unknown as { TorvelKind: Record<string | number, string | number> }).TorvelKind
  }
  /** Name of the current kind. */
  get is() {
    return this.kinds[this.kind] as keyof Kinds & string
  }
  IsOfKind<N extends keyof Kinds & string>(name: N): this is this & { readonly is: N; value: Kinds[N] } {
    return this.kinds[name] === this.kind
  }
  AssertIsOfKind<N extends keyof Kinds & string>(name: N): asserts this is this & { readonly is: N; value: Kinds[N] } {
    if (!this.IsOfKind(name)) throw new TypeError(`Is not of kind [${name}]`)
  }
  Match<R>(on: { [N in keyof Kinds]: (value: Kinds[N]) => R }): R {
    if (!this.is) throw new TypeError('Invalid kind')
    return (on[this.is] as (value: unknown) => R)(this.value)
  }
  Write(b: Buffer) {
    b.setUint16(this.kind)
    return 2 + (this.value as Type).Write(b)
  }
}

/** Creates a table of a union's kinds that maps names to numbers and numbers to names. */
export function kinds<const T extends Record<string, number>>(table: T) {
  const both: Record<string, string | number> = { ...table }
  for (const name in table) both[table[name]!] = name
  return both as T & Record<number, keyof T & string>
}

/**
 * Creates the class of a union whose kinds have no payload. Each kind is one shared, frozen value, which is cheap to
 * read and safe to compare with `===`.
 */
export function unionWithoutPayloads<const T extends Record<string, number>>(
  label: string,
  id: number,
  name: string,
  table: T,
) {
  type Kinds = { [N in keyof T]: TorvelEmpty }
  const values: Union[] = []
  class Union extends TorvelUnion<Kinds> {
    static get name() {
      return label
    }
    static TorvelKind = kinds(table)
    static override Read(b: Buffer) {
      return values[b.getUint16()] ?? b.unexpected(label)
    }
    Id() {
      return id
    }
    Name() {
      return name
    }
    override Write(b: Buffer) {
      return b.setUint16(this.kind)
    }
  }
  for (const kind in table) {
    const value = new Union(table[kind]!, EMPTY)
    Object.freeze(value)
    values[table[kind]!] = value
    Object.defineProperty(Union, kind, { value: () => value })
  }
  return Union as typeof Union & { readonly [N in keyof T]: (value?: TorvelEmpty) => Union }
}
