import { readdirSync } from 'node:fs'
import { createPinia, setActivePinia, type StoreDefinition } from 'pinia'
import { expect, it } from 'vitest'

it('creates every store on its own, with names that match its file and its ID', async () => {
  const files = readdirSync(import.meta.dirname).filter(file => /^\w+\.ts$/.test(file))
  const ids: string[] = []
  for (const file of files) {
    const module: Record<string, unknown> = await import(`./${file}`)
    for (const name of Object.keys(module).filter(exported => /^use\w+Store$/.test(exported))) {
      setActivePinia(createPinia())
      const { $id } = (module[name] as StoreDefinition)()
      expect([name.toLowerCase(), file]).toEqual([`use${$id}store`, `${$id}.ts`])
      ids.push($id)
    }
  }
  expect(ids).toContain('account')
  // Loading the whole client takes a while on a busy machine.
}, 30_000)
