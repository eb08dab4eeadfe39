/**
 * Parser of the schema language. A file declares its namespace, then its types:
 *
 *     family Name(Key) id: items
 *
 * Items are separated by commas or line breaks, and may follow on indented lines. The optional key is the type's
 * identifier in the code, if it differs from the name. Primitives are in lower case, types of other namespaces have a
 * prefix, and `#` starts a comment.
 */

/** A field of a struct, a kind of a union, or a member of a tuple, which has no ID. */
export interface Item {
  id: number
  name: string
  type: string
}

type Family = 'struct' | 'union' | 'tuple' | 'list' | 'set' | 'map' | 'alias' | 'call' | 'stream'

export interface Definition {
  family: Family
  namespace: string
  name: string
  key: string
  id: number
  /** Items of a struct, a union or a tuple. */
  items: Item[]
  /** Component types of the other families; for a call, its input and output. */
  of: string[]
}

const HEAD = /^(struct|union|tuple|list|set|map|alias|call|stream) (\w+)(?:\((\w+)\))? (\d+):(.*)$/
const ITEM = /^(?:(\d+) +)?(\w+)(?: +([\w.]+))?$/
/** Input, which is optional, and output of a call. */
const CALL = /^(?: (?:[A-Z][\w.]*|empty))? -> (?:[A-Z][\w.]*|empty)$/

export class Schema {
  readonly namespaces = new Map<string, Definition[]>()
  readonly calls: Definition[] = []
  /** Name of the type or call with each ID. All namespaces share one range of IDs. */
  private readonly owners = new Map<string, string>()

  parse(text: string, file: string) {
    const lines = text.split('\n').map(line => line.replace(/#.*/, '').trimEnd())
    const namespace = /^namespace (\w+)$/.exec(lines.shift()!)?.[1]
    if (!namespace) throw new SyntaxError(`${file}:1: no namespace`)
    const types: Definition[] = []
    this.namespaces.set(namespace, types)

    let current: Definition | undefined
    for (const [at, line] of lines.entries()) {
      const refuse = (reason: string) => new SyntaxError(`${file}:${at + 2}: ${reason}`)
      const head = HEAD.exec(line)
      const rest = head ? head[5]! : line
      if (head) {
        const [, family, name, key = name, id] = head
        const owner = this.owners.get(id!)
        if (owner) throw refuse(`${name} can't have the id ${id}: it belongs to ${owner}.`)
        this.owners.set(id!, `${namespace}.${name}`)
        current = { family: family as Family, namespace, name: name!, key: key!, id: Number(id), items: [], of: [] }
        const isCall = family === 'call' || family === 'stream'
        if (isCall && !CALL.test(rest)) throw refuse(`${name} must have named input and output types, or "empty".`)
        const list = isCall ? this.calls : types
        list.push(current)
      }
      if (!rest) continue
      if (!current || !rest.startsWith(' ') || !addItems(current, rest, refuse)) throw refuse(line)
    }
  }

  /** Returns the definition of a type that a namespace refers to, or undefined for a primitive. */
  find(type: string, namespace: string) {
    if (/^[a-z]/.test(type)) return
    const [prefix, name] = type.includes('.') ? type.split('.') : [namespace, type]
    const found = this.named(prefix!, name!) ?? this.named('Core', type)
    if (!found) throw new ReferenceError(`${namespace}: no type ${type}`)
    return found
  }
  private named(namespace: string, name: string) {
    return this.namespaces.get(namespace)?.find(type => type.name === name)
  }

  /** Returns the primitive that a type is or is an alias of, if any. */
  primitive(type: string, namespace: string): string | undefined {
    const found = this.find(type, namespace)
    if (!found) return type
    return found.family === 'alias' ? this.primitive(found.of[0]!, found.namespace) : undefined
  }
}

function addItems({ family, items, of }: Definition, text: string, refuse: (reason: string) => Error) {
  if (family !== 'struct' && family !== 'union' && family !== 'tuple') {
    of.push(...text.split('->').map(type => type.trim()))
    return true
  }
  for (const part of text.split(',')) {
    if (!part.trim()) continue
    const [item, number, name, type = 'empty'] = ITEM.exec(part.trim()) ?? []
    if (!item || (!number && family !== 'tuple')) return false
    const id = Number(number)
    const owner = items.find(other => other.id === id)
    if (owner) throw refuse(`${name} can't have the number ${id}: it belongs to ${owner.name}.`)
    items.push({ id, name: name!, type })
  }
  return true
}
