import { Imports, code } from './code.ts'
import type { Definition, Schema } from './schema.ts'
import { fileOf } from './types.ts'

/**
 * Generates the module with the functions that send calls. For a call without an input, which clients never send, it
 * exports only the ID.
 */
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

/** Generates the table of all calls that clients can send, with their IDs and types, for the server. */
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

/** Generates the list of the IDs of all calls with a single response. */
export function idsModule(schema: Schema) {
  const ids = schema.calls.filter(call => call.family === 'call').map(call => call.id)
  return `export const callIds = [${ids.join(', ')}]\n`
}

/**
 * Returns a function that names types by their namespace. Imports each namespace from its own file, since bundlers
 * couldn't remove unused types from the index.
 */
function typeNames(schema: Schema, imports: Imports) {
  return (type: string, within: string) => {
    const found = schema.find(type, within)
    if (!found) return imports.add('../runtime/index.ts', 'TorvelEmpty')
    return `${imports.add(fileOf(found.namespace).replace('.', '../types'), `* as ${found.namespace}`)}.${found.key}`
  }
}
