import { Imports, code } from './code.ts'
import type { Definition, Schema } from './schema.ts'
import { fileOf } from './types.ts'

/** The senders of the calls. A call without an input is never sent from here: all that it has is its id. */
export function callsModule(schema: Schema) {
  const imports = new Imports()
  const names = typeNames(schema, imports)
  const body = schema.calls.map(({ family, namespace, name, id, of: [input, output] }) => {
    const key = namespace + name
    if (!input) return `export const ${key} = /* @__PURE__ */ new ${imports.add('../types/index.ts', 'CallId')}(${id})`
    const types = `${names(input, namespace)}, ${names(output!, namespace)}`
    const sender = imports.add('../runtime/calls.ts', family)
    const given = family === 'stream' ? `'${key}', ${id}` : id
    return `export const ${key} = /* @__PURE__ */ ${sender}<${types}>(${given}, ${names(output!, namespace)})`
  })
  return `${imports}\n${body.join('\n')}\n`
}

/** The types of every call that can be sent, for the peer that answers them. */
export function tableModule(schema: Schema) {
  const imports = new Imports()
  const names = typeNames(schema, imports)
  const row = ({ namespace, name, id, of: [input, output] }: Definition) =>
    `${namespace}${name}: { id: ${id}, Input: ${names(input!, namespace)}, Output: ${names(output!, namespace)} },`
  const body = code`
    export const calls = {
      ${schema.calls.filter(call => call.of[0]).map(row)}
    }`
  return `${imports}\n${body}\n`
}

/** The ids of the calls that are answered once. */
export function idsModule(schema: Schema) {
  const ids = schema.calls.filter(call => call.family === 'call').map(call => call.id)
  return `export const callIds = [${ids.join(', ')}]\n`
}

/** Names types through their namespaces, each from its own file: through the index none of them would drop out. */
function typeNames(schema: Schema, imports: Imports) {
  return (type: string, within: string) => {
    const found = schema.find(type, within)
    if (!found) return imports.add('../runtime/index.ts', 'TorvelEmpty')
    return `${imports.add(fileOf(found.namespace).replace('.', '../types'), `* as ${found.namespace}`)}.${found.key}`
  }
}
