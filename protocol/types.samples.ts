/** Helpers for tests: all types of the protocol, and random bytes for them, created only from the schema. */
import { readdirSync, readFileSync } from 'node:fs'
import fc, { type GeneratorValue } from 'fast-check'
import * as P from '#protocol'
import { type Definition, type Item, Schema } from './generate/schema.ts'

interface TypeClass {
  Read(b: P.TorvelRuntime.Buffer): P.TorvelRuntime.Type
}

const schema = new Schema()
const home = new URL('schema/', import.meta.url)
for (const file of readdirSync(home)) schema.parse(readFileSync(new URL(file, home), 'utf8'), file)

export const definitions = [...schema.namespaces.values()].flat()

const face = P as unknown as Record<string, Record<string, TypeClass>>

/** Returns the exported class of a type, and its label in error messages, which joins the namespace and the key. */
export function exportedClass({ namespace, key }: Definition) {
  if (namespace === 'Core') return { type: face[key] as unknown as TypeClass, label: key }
  return { type: face[namespace]![key]!, label: namespace + key }
}

export function write(value: P.TorvelRuntime.Type) {
  const b = new P.TorvelRuntime.Buffer()
  const count = value.Write(b)
  const bytes = b.toBytes()
  b.release()
  if (count !== bytes.length) throw new Error(`Write returned ${count} for ${bytes.length} bytes`)
  return bytes
}
export function read<T>(type: { Read(b: P.TorvelRuntime.Buffer): T }, bytes: Uint8Array) {
  const b = new P.TorvelRuntime.Buffer(0, bytes)
  const value = type.Read(b)
  if (b.offset !== bytes.length) throw new Error(`Read took ${b.offset} of ${bytes.length} bytes`)
  return value
}

/** Two encodings of one value: as a peer may send it, with fields in any order, and as the protocol writes it. */
interface Wire {
  sent: number[]
  written: number[]
}

/** Nesting depth from which lists and structs are empty, so that random values end. */
const DEPTH = 4

const join = (parts: Wire[]): Wire => ({
  sent: parts.flatMap(part => part.sent),
  written: parts.flatMap(part => part.written),
})
const number = (value: number, bytes: number): number[] =>
  Array.from({ length: bytes }, (_, at) => Math.floor(value / 256 ** (bytes - 1 - at)) % 256)
const plain = (bytes: number[]): Wire => ({ sent: bytes, written: bytes })
const sized = ({ sent, written }: Wire): Wire => ({
  sent: [...number(sent.length, 4), ...sent],
  written: [...number(written.length, 4), ...written],
})

const WIDTH: Record<string, number> = {
  uint8: 1,
  int8: 1,
  uint16: 2,
  int16: 2,
  uint32: 4,
  int32: 4,
  id: 4,
  uint64: 8,
  uint128: 16,
}
const byte = () => fc.nat(255)

/**
 * Creates a random value of a type, for a union of the given kind. A struct has all its fields, and structs inside it a
 * random selection.
 */
export function sample(any: GeneratorValue, { name, namespace }: Definition, kind?: Item) {
  return make(any, name, namespace, 0, kind)
}

function make(any: GeneratorValue, type: string, namespace: string, depth: number, only?: Item): Wire {
  const found = schema.find(type, namespace)
  if (!found) return primitive(any, type)
  const { family, items, of } = found
  const inner = (name: string) => make(any, name, found.namespace, depth + 1)
  const several = (one: () => Wire) => sized(join(Array.from({ length: depth < DEPTH ? any(fc.nat, 2) : 0 }, one)))

  if (family === 'alias') return inner(of[0]!)
  if (family === 'tuple') return join(items.map(item => inner(item.type)))
  if (family === 'union') {
    const kind = only ?? items[any(fc.nat, items.length - 1)]!
    return join([plain(number(kind.id, 2)), inner(kind.type)])
  }
  if (family !== 'struct') return several(() => join(of.map(inner)))

  const held = items.filter(() => depth === 0 || (depth < DEPTH && any(fc.boolean)))
  const fields = held.map(item => ({ name: item.name, wire: join([plain(number(item.id, 2)), inner(item.type)]) }))
  const order = any(fc.shuffledSubarray, fields, { minLength: fields.length })
  const byName = fields.toSorted((a, b) => (a.name < b.name ? -1 : 1))
  return sized({ sent: join(order.map(f => f.wire)).sent, written: join(byName.map(f => f.wire)).written })
}

function primitive(any: GeneratorValue, type: string): Wire {
  const many = (count: number) => Array.from({ length: count }, () => any(byte))
  if (type === 'empty') return plain([])
  if (type === 'bool') return plain([any(fc.nat, 1)])
  if (type === 'char') return plain([0, 0, ...many(2)])
  if (type === 'ids') return sized(plain(many(4 * any(fc.nat, 2))))
  if (type === 'binary') return sized(plain(many(any(fc.nat, 4))))
  if (type === 'string') return sized(plain([...new TextEncoder().encode(any(fc.string, { unit: 'grapheme' }))]))
  return plain(many(WIDTH[type]!))
}
