import { expect, it, vi } from 'vitest'
import { effectScope, watch } from 'vue'
import { useWhenIdle } from './useWhenIdle.ts'

it('runs deferred work by priority and latest first, except for disposed scopes', async () => {
  const done: string[] = []
  function defer(priority: 'input' | 'text' | 'extra', name: string) {
    const scope = effectScope()
    scope.run(() => watch(useWhenIdle(priority), () => done.push(name), { flush: 'sync' }))
    return scope
  }
  for (const name of ['menu', 'buttons']) defer('extra', name)
  for (const name of ['old', 'new']) defer('text', name)
  defer('text', 'gone').stop()
  defer('input', 'composer')
  expect(done).toEqual([])
  await vi.waitFor(() => expect(done).toHaveLength(5))
  expect(done).toEqual(['composer', 'new', 'old', 'buttons', 'menu'])
  defer('text', 'later')
  await vi.waitFor(() => expect(done.at(-1)).toBe('later'))
})
