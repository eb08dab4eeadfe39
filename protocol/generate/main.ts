/** Reads protocol/schema/*.schema and writes one module per namespace, and index.ts over them. */
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'

interface Item { id: number, name: string, type: string }
interface Definition { family: string, ns: string, name: string, key: string, id: number, items: Item[], of: string[] }

const home = new URL('../', import.meta.url)
const definitions = new Map<string, Definition>()
const namespaces = new Map<string, Definition[]>()
const calls: Definition[] = []

for (const file of readdirSync(new URL('schema', home)).sort()) parse(readFileSync(new URL(`schema/${file}`, home), 'utf8'), file)
rmSync(new URL('types', home), { recursive: true, force: true })
for (const folder of ['types', 'calls']) mkdirSync(new URL(folder, home), { recursive: true })
for (const [ns, list] of namespaces) writeFileSync(new URL(`types/${ns.toLowerCase()}.ts`, home), module(ns, list))
writeFileSync(new URL('calls/index.ts', home), stubs())
writeFileSync(new URL('types/index.ts', home), [...namespaces.keys()].map(ns => `export * ${ns === 'Core' ? '' : `as ${ns} `}from './${ns.toLowerCase()}.ts'\n`).join(''))

/** `family Name(Key) id: items`, the items on the same line or on indented lines below, parted by commas or lines. */
function parse(text: string, file: string) {
  const [first, ...lines] = text.replace(/#.*/g, '').split('\n').filter(line => line.trim())
  const ns = first!.split(' ')[1]!, types: Definition[] = []
  let current: Definition | undefined
  namespaces.set(ns, types)
  for (const line of lines) {
    const head = /^(struct|union|tuple|list|set|map|alias|call|stream) (\w+)(?:\((\w+)\))? (\d+):(.*)$/.exec(line)
    if (head) {
      const [, family, name, key = name, id] = head
      current = { family: family!, ns, name: name!, key: key!, id: Number(id), items: [], of: [] }
      if (family === 'call' || family === 'stream') calls.push(current)
      else { types.push(current); definitions.set(`${ns}.${name}`, current) }
    }
    if (!current || !head && !line.startsWith(' ')) throw new SyntaxError(`${file}: ${line}`)
    for (const part of (head?.[5] ?? line).split(',').map(s => s.trim()).filter(Boolean)) {
      const item = /^(?:(\d+) )?(\w+)(?: +([\w.]+))?$/.exec(part)
      if (!['struct', 'union', 'tuple'].includes(current.family)) current.of = part.split('->').map(s => s.trim())
      else if (item) current.items.push({ id: Number(item[1]), name: item[2]!, type: item[3] ?? 'empty' })
      else throw new SyntaxError(`${file}: ${part}`)
    }
  }
}

/** The definition that a type name means inside a namespace; none for a primitive, which starts in lower case. */
function find(type: string, ns: string) {
  if (/^[a-z]/.test(type)) return
  const found = definitions.get(type.includes('.') ? type : `${ns}.${type}`) ?? definitions.get(`Core.${type}`)
  if (!found) throw new ReferenceError(`${ns}: no type ${type}`)
  return found
}
/** The primitive below an alias; none for a type of another family. */
function primitive(type: string, ns: string): string | undefined {
  const d = find(type, ns)
  return !d ? type : d.family === 'alias' ? primitive(d.of[0]!, d.ns) : undefined
}

function module(ns: string, types: Definition[]) {
  const imports = new Map<string, Set<string>>()
  const use = (from: string, name: string) => { imports.set(from, (imports.get(from) ?? new Set()).add(name)); return name.split(' ').at(-1)! }
  const runtime = (name: string) => use('../runtime/index.ts', name)
  const named = (type: string) => {
    const d = find(type, ns)
    return !d ? runtime(`Torvel${type[0]!.toUpperCase()}${type.slice(1)}`) : d.ns === ns ? d.key : use(`./${d.ns.toLowerCase()}.ts`, `${d.key} as ${d.ns}${d.key}`)
  }
  // plain values are read and written in place, everything else by its own class
  const plain: Record<string, string> = { uint8: 'Uint8', uint16: 'Uint16', uint32: 'Uint32', uint64: 'Uint64', id: 'Uint32', bool: 'Bool', string: 'Text' }
  const read = (type: string) => { const p = plain[primitive(type, ns) ?? '']; return p ? `new ${named(type)}(b.get${p}())` : `${named(type)}.Read(b)` }
  const write = (type: string, value: string) => { const p = plain[primitive(type, ns) ?? '']; return p ? `b.set${p}(${value}.value)` : `${value}.Write(b)` }
  const member = (name: string) => ['arguments', 'type', 'from'].includes(name) ? `torvel${name[0]!.toUpperCase()}${name.slice(1)}` : name

  function emit({ family, name, key, id, items, of }: Definition) {
    const label = ns === 'Core' ? key : ns + key, kinds = `{ ${items.map(i => `${i.name}: ${i.id}`).join(', ')} }`
    if (family === 'union' && items.every(i => i.type === 'empty')) return [
      `export const ${key} = /* @__PURE__ */ ${runtime('catalogue')}('${label}', ${id}, '${name}', ${kinds})`, `export type ${key} = InstanceType<typeof ${key}>`].join('\n')
    const fields = items.map(i => ({ ...i, name: member(i.name), type: named(i.type), read: read(i.type), write: write(i.type, `this.${member(i.name)}`) }))
    const declared = fields.map(f => `declare ${f.name}${family === 'struct' ? '?' : ''}: ${f.type}`)
    const cls = (base: string, ...body: string[]) => [`export class ${key} extends ${base} {`, ...[`static get name() { return '${label}' }`, `Id() { return ${id} }`, `Name() { return '${name}' }`, ...body].map(l => '  ' + l), '}'].join('\n')
    const collection = (of: string[]) => ['static Read(b: Buffer) {', `  const it = new ${key}(), outer = b.enter()`, `  while (b.offset < b.limit) it.add(${of.map(read).join(', ')})`, '  b.leave(outer)', '  return it', '}']
    if (family !== 'alias') runtime('type Buffer')
    if (family === 'alias') {
      const target = find(of[0]!, ns)
      if (primitive(of[0]!, ns)) return cls(named(of[0]!))
      runtime('type Buffer')
      return cls(named(of[0]!), ...collection(target!.of.map(t => find(t, target!.ns) && !t.includes('.') ? `${target!.ns}.${t}` : t)))
    }
    if (family === 'list' || family === 'set' || family === 'map') return cls(`${runtime({ list: 'TorvelList', set: 'TorvelSet', map: 'TorvelMap' }[family])}<${of.map(named).join(', ')}>`, ...collection(of))
    if (family === 'tuple') return cls(runtime('Type as TorvelType'), ...declared,
      `constructor(${fields.map(f => `${f.name}: ${f.type}`).join(', ')}) {`, '  super()', ...fields.map(f => `  this.${f.name} = ${f.name}`), '}',
      `static Read(b: Buffer) { return new ${key}(${fields.map(f => f.read).join(', ')}) }`,
      `Write(b: Buffer) { return ${fields.map(f => f.write).join(' + ')} }`)
    if (family === 'union') return cls(`${runtime('TorvelUnion')}<{ ${items.map(i => `${i.name}: ${named(i.type)}`).join(', ')} }>`,
      `static TorvelKind = /* @__PURE__ */ ${runtime('kinds')}(${kinds})`,
      ...items.map(i => `static ${i.name}(value: ${named(i.type)}${i.type === 'empty' ? ` = ${runtime('EMPTY')}` : ''}) { return new ${key}(${i.id}, value) }`),
      'static Read(b: Buffer) {', '  const kind = b.getUint16()', '  switch (kind) {', ...items.map(i => `    case ${i.id}: return new ${key}(kind, ${read(i.type)})`), `    default: return b.unexpected('${label}')`, '  }', '}')
    // a struct: its fields travel in the order of their schema names, by code unit
    const order = items.map((i, at) => ({ ...fields[at]!, schema: i.name })).sort((a, b) => a.schema < b.schema ? -1 : 1)
    return cls(runtime('Type as TorvelType'), ...declared,
      `constructor(fields: ${runtime('type TorvelFields')}<${key}> = {}) {`, '  super()', ...fields.map(f => `  this.${f.name} = fields.${f.name}`), '}',
      'static Read(b: Buffer) {', `  let ${fields.map(f => `${f.name}_: ${f.type} | undefined`).join(', ')}`, '  const outer = b.enter()', '  while (b.offset < b.limit) switch (b.getUint16()) {',
      ...fields.map(f => `    case ${f.id}: ${f.name}_ = ${f.read}; break`), `    default: b.unexpected('${label}')`, '  }', '  b.leave(outer)', `  return new ${key}({ ${fields.map(f => `${f.name}: ${f.name}_`).join(', ')} })`, '}',
      'Write(b: Buffer) {', '  b.startSizeRecording()', ...order.map(f => `  if (this.${f.name}) { b.setUint16(${f.id}); ${f.write} }`), '  return b.stopSizeRecording()', '}')
  }

  // a class stands before the aliases that extend it
  const order = new Set<Definition>()
  const place = (d: Definition) => { const base = d.family === 'alias' ? find(d.of[0]!, ns) : undefined; if (base?.ns === ns) place(base); order.add(d) }
  types.forEach(place)
  const body = [...order].map(emit).join('\n\n')
  return [`// Generated from schema/${ns.toLowerCase()}.schema by generate.ts. Do not edit.`, ...[...imports].map(([from, names]) => `import { ${[...names].sort().join(', ')} } from '${from}'`), '', body, ''].join('\n')
}

/** One stub per call; a call without an input is never sent by the client. */
function stubs() {
  const used = new Set<string>()
  const named = (type: string, ns: string) => { const d = find(type, ns); if (!d) return (used.add('TorvelRuntime'), 'TorvelRuntime.TorvelEmpty'); used.add(d.ns); return `${d.ns}.${d.key}` }
  const body = calls.map(({ family, ns, name, id, of }) => `export const ${ns}${name} = ${family}<${of[0] ? named(of[0], ns) : 'never'}, ${named(of[1]!, ns)}>(${id}, ${named(of[1]!, ns)})`)
  return ['// Generated from the calls in schema/*.schema by generate.ts. Do not edit.', `import { ${[...used].sort().join(', ')} } from '../index.ts'`, "import { call, stream } from '../runtime/calls.ts'", '', ...body, ''].join('\n')
}
