import { expect, it, vi } from 'vitest'
import { effectScope, watch } from 'vue'
import { useSpareTime } from './spareTime.ts'

it('runs deferred work by rank and latest first, except for disposed scopes', async () => {
  const done: string[] = []
  function ask(rank: 'input' | 'text' | 'extra', name: string) {
    const scope = effectScope()
    scope.run(() => watch(useSpareTime(rank), () => done.push(name), { flush: 'sync' }))
    return scope
  }
  for (const name of ['menu', 'buttons']) ask('extra', name)
  for (const name of ['old', 'new']) ask('text', name)
  ask('text', 'gone').stop()
  ask('input', 'composer')
  expect(done).toEqual([])
  await vi.waitFor(() => expect(done).toHaveLength(5))
  expect(done).toEqual(['composer', 'new', 'old', 'buttons', 'menu'])
  ask('text', 'later')
  await vi.waitFor(() => expect(done.at(-1)).toBe('later'))
})
