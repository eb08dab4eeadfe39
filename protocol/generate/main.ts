/** Generates the modules in types/ and calls/ from schema/*.schema. */
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { callsModule, idsModule, tableModule } from './calls.ts'
import { Schema } from './schema.ts'
import { fileOf, typesModule } from './types.ts'

const home = join(import.meta.dirname, '..')
const schema = new Schema()
for (const file of readdirSync(join(home, 'schema')).sort())
  schema.parse(readFileSync(join(home, 'schema', file), 'utf8'), file)

const namespaces = [...schema.namespaces.keys()]
write('types', {
  ...Object.fromEntries(namespaces.map(name => [fileOf(name), typesModule(schema, name)])),
  'index.ts': namespaces
    .map(name => `export * ${name === 'Core' ? '' : `as ${name} `}from '${fileOf(name)}'\n`)
    .join(''),
})
write('calls', { 'index.ts': callsModule(schema), 'ids.ts': idsModule(schema), 'table.ts': tableModule(schema) })

function write(folder: string, files: Record<string, string>) {
  rmSync(join(home, folder), { recursive: true, force: true })
  mkdirSync(join(home, folder))
  for (const [file, text] of Object.entries(files))
    writeFileSync(join(home, folder, file), `// Generated from protocol/schema. Do not edit.\n${text}`)
}
