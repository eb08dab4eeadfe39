import type { Buffer } from './buffer.ts'

export type Named = string | { Name(): string }

/** Base class of all protocol values. */
export abstract class Type {
  abstract Id(): number
  abstract Name(): string
  abstract Write(b: Buffer): number
  static Read(_: Buffer): unknown {
    throw new Error('Unimplemented')
  }
  Version() {
    return 0
  }
  Is(expected: Named) {
    return this.Name() === nameOf(expected)
  }
  Assert(expected: Named) {
    if (!this.Is(expected)) throw new TypeError(`Expected [${nameOf(expected)}] but got [${this.Name()}].`)
  }
  toString() {
    return this.Name()
  }
  /** Excludes protocol values from Vue's reactivity. */
  get __v_skip() {
    return true
  }
}

function nameOf(expected: Named) {
  if (typeof expected === 'string') return expected
  if (typeof expected?.Name === 'function') return expected.Name()
  throw new TypeError('Expected one of (Type | string)')
}

/** Constructor argument of a struct: any subset of its fields. */
export type TorvelFields<T> = Omit<T, keyof Type>
