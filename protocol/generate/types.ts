import { Imports, code } from './code.ts'
import type { Definition, Item, Schema } from './schema.ts'

/**
 * Buffer methods for primitives and their aliases, which generated code reads and writes directly. All other types have
 * their own `Read` and `Write`.
 */
const IN_PLACE: Record<string, string> = {
  bool: 'Bool',
  id: 'Uint32',
  string: 'Text',
  uint8: 'Uint8',
  uint16: 'Uint16',
  uint32: 'Uint32',
  uint64: 'Uint64',
}

/** Field names that differ in the code, keyed by schema name. */
const RENAMED: Record<string, string> = { arguments: 'torvelArguments', from: 'torvelFrom', type: 'torvelType' }

/** Generates the module with the types of a namespace. */
export function typesModule(schema: Schema, namespace: string) {
  const types = schema.namespaces.get(namespace)!
  const imports = new Imports()
  const runtime = (name: string) => imports.add('../runtime/index.ts', name)

  /** Returns a type's name in this module, and imports the type if necessary. */
  function local(type: string) {
    const found = schema.find(type, namespace)
    if (!found) return runtime(`Torvel${capital(type)}`)
    if (found.namespace === namespace) return found.key
    return imports.add(fileOf(found.namespace), `${found.key} as ${found.namespace}${found.key}`)
  }
  function read(type: string) {
    const accessor = IN_PLACE[schema.primitive(type, namespace) ?? '']
    return accessor ? `new ${local(type)}(b.get${accessor}())` : `${local(type)}.Read(b)`
  }
  function write(type: string, value: string) {
    const accessor = IN_PLACE[schema.primitive(type, namespace) ?? '']
    return accessor ? `b.set${accessor}(${value}.value)` : `${value}.Write(b)`
  }
  const member = ({ id, name, type }: Item) => {
    const key = RENAMED[name] ?? name
    return { id, name, key, type: local(type), read: read(type), write: write(type, `this.${key}`) }
  }

  /** Returns a type's name in error messages. */
  const label = (key: string) => (namespace === 'Core' ? key : namespace + key)

  /** Generates a class. Its own `name` keeps build tools from adding one, which would make the class slow. */
  const classOf = ({ key, id, name }: Definition, base: string, body = '') => code`
    export class ${key} extends ${base} {
      static get name() { return '${label(key)}' }
      Id() { return ${id} }
      Name() { return '${name}' }
      ${body}
    }`

  function struct(type: Definition) {
    const fields = type.items.map(member)
    // Fields are written in the order of their schema names, by code unit.
    const written = [...fields].sort((a, b) => (a.name < b.name ? -1 : 1))
    return classOf(
      type,
      runtime('Type as TorvelType'),
      code`
        ${fields.map(f => `declare ${f.key}?: ${f.type}`)}
        constructor(fields: ${runtime('type TorvelFields')}<${type.key}> = {}) {
          super()
          ${fields.map(f => `this.${f.key} = fields.${f.key}`)}
        }
        static Read(b: ${runtime('type Buffer')}) {
          const it = new ${type.key}(), outer = b.enter()
          while (b.offset < b.limit) switch (b.getUint16()) {
            ${fields.map(f => `case ${f.id}: it.${f.key} = ${f.read}; break`)}
            default: b.unexpected('${label(type.key)}')
          }
          b.leave(outer)
          return it
        }
        Write(b: Buffer) {
          b.startSizeRecording()
          ${written.map(f => `if (this.${f.key}) { b.setUint16(${f.id}); ${f.write} }`)}
          return b.stopSizeRecording()
        }`,
    )
  }

  function tuple(type: Definition) {
    const members = type.items.map(member)
    return classOf(
      type,
      runtime('Type as TorvelType'),
      code`
        ${members.map(m => `declare ${m.key}: ${m.type}`)}
        constructor(${members.map(m => `${m.key}: ${m.type}`).join(', ')}) {
          super()
          ${members.map(m => `this.${m.key} = ${m.key}`)}
        }
        static Read(b: ${runtime('type Buffer')}) {
          return new ${type.key}(${members.map(m => m.read).join(', ')})
        }
        Write(b: Buffer) {
          return ${members.map(m => m.write).join(' + ')}
        }`,
    )
  }

  function union(type: Definition) {
    const table = `{ ${type.items.map(kind => `${kind.name}: ${kind.id}`).join(', ')} }`
    if (type.items.every(kind => kind.type === 'empty')) {
      const made = `${runtime('unionWithoutPayloads')}('${label(type.key)}', ${type.id}, '${type.name}', ${table})`
      return code`
        export const ${type.key} = /* @__PURE__ */ ${made}
        export type ${type.key} = InstanceType<typeof ${type.key}>`
    }
    const kinds = type.items.map(member)
    const payload = (kind: string) =>
      kind === 'TorvelEmpty' ? `value: ${kind} = ${runtime('EMPTY')}` : `value: ${kind}`
    return classOf(
      type,
      `${runtime('TorvelUnion')}<{ ${kinds.map(kind => `${kind.name}: ${kind.type}`).join(', ')} }>`,
      code`
        static TorvelKind = /* @__PURE__ */ ${runtime('kinds')}(${table})
        ${kinds.map(kind => `static ${kind.name}(${payload(kind.type)}) { return new ${type.key}(${kind.id}, value) }`)}
        static Read(b: ${runtime('type Buffer')}) {
          const kind = b.getUint16()
          switch (kind) {
            ${kinds.map(kind => `case ${kind.id}: return new ${type.key}(kind, ${kind.read})`)}
            default: return b.unexpected('${label(type.key)}')
          }
        }`,
    )
  }

  const collection = (base: string) => (type: Definition) =>
    classOf(
      type,
      `${runtime(base)}<${type.of.map(local).join(', ')}>`,
      code`
        static Read(b: ${runtime('type Buffer')}) {
          const all = new this(), outer = b.enter()
          while (b.offset < b.limit) all.add(${type.of.map(read).join(', ')})
          b.leave(outer)
          return all
        }`,
    )

  const alias = (type: Definition) => classOf(type, local(type.of[0]!))

  const families: Record<string, (type: Definition) => string> = {
    struct,
    tuple,
    union,
    list: collection('TorvelList'),
    set: collection('TorvelSet'),
    map: collection('TorvelMap'),
    alias,
  }
  const body = basesFirst(schema, types).map(type => families[type.family]!(type))
  if (namespace !== 'Core') body.unshift(`export const SCHEMA_NAME = '${namespace}'`)
  return `${imports}\n${body.join('\n\n')}\n`
}

/** Returns the path from which other namespaces import a namespace. */
export const fileOf = (namespace: string) => `./${namespace.toLowerCase()}.ts`

const capital = (name: string) => name[0]!.toUpperCase() + name.slice(1)

/** Sorts types so that each class precedes the aliases that extend it. */
function basesFirst(schema: Schema, types: Definition[]) {
  const ordered = new Set<Definition>()
  function place(type: Definition) {
    const base = type.family === 'alias' ? schema.find(type.of[0]!, type.namespace) : undefined
    if (base?.namespace === type.namespace) place(base)
    ordered.add(type)
  }
  types.forEach(place)
  return [...ordered]
}
