/** Builds small pages to measure how much the protocol adds to their size. */
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { build } from 'vite'

const home = join(import.meta.dirname, '../..')

const pages = {
  'ten types': `
    import * as P from '#protocol'
    console.log(P.Account.Profile, P.Account.Status, P.Account.AccountState, P.Common.Name, P.Common.Uuid, P.Common.Link,
      P.Rgb.Color, P.Id.AccountId, P.Data.Boundary, P.Error.Error)`,
  'all types': `
    import * as types from '${home}/protocol/types/index.ts'
    for (const name in types) console.log(types[name])`,
  everything: `
    import * as P from '#protocol'
    for (const name in P) console.log(P[name])`,
}

async function sizeOf(source: string) {
  const page = join(home, 'page.js')
  const result = await build({
    root: home,
    configFile: false,
    logLevel: 'error',
    build: { write: false, target: 'esnext', modulePreload: false, rolldownOptions: { input: page } },
    plugins: [
      { name: 'page', resolveId: id => (id === page ? id : undefined), load: id => (id === page ? source : undefined) },
    ],
  })
  const { output } = [result].flat()[0] as { output: { code?: string }[] }
  const code = output.map(chunk => chunk.code ?? '').join('')
  return { kB: code.length / 1000, 'compressed kB': gzipSync(code, { level: 9 }).length / 1000 }
}

export async function measureSize() {
  const rows = []
  for (const [page, source] of Object.entries(pages)) rows.push({ 'a page with': page, ...(await sizeOf(source)) })
  return rows
}
