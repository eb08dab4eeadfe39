import { expect, it } from 'vitest'
import { loadSecrets, readSecret, writeSecret } from './secrets.ts'

it('reads secrets synchronously and writes them in order, even after a failed write', async () => {
  const saved: [string, string | null][] = []
  await loadSecrets({
    load: async () => ({ requester: 'old' }),
    async save(key, secret) {
      await new Promise(done => setTimeout(done, secret === 'slow' ? 5 : 0))
      if (secret === 'bad') throw new Error('full')
      saved.push([key, secret])
    },
  })
  expect([readSecret('requester'), readSecret('device')]).toEqual(['old', null])
  const slow = writeSecret('requester', 'slow')
  const bad = writeSecret('requester', 'bad')
  const gone = writeSecret('requester', null)
  expect(readSecret('requester')).toBeNull()
  await expect(bad).rejects.toThrow('full')
  await Promise.all([slow, gone])
  expect(saved).toEqual([
    ['requester', 'slow'],
    ['requester', null],
  ])
})
