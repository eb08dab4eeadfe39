import { readdirSync } from 'node:fs'
import { createPinia, setActivePinia, type StoreDefinition } from 'pinia'
import { expect, it } from 'vitest'

it('every store can be made by itself, and its name tells its file and its id', async () => {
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
  // Loads the whole client, which takes its time on a busy machine.
}, 30_000)
