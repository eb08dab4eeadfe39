import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { openData } from './data.ts'

const folder = mkdtempSync(join(tmpdir(), 'mirevo-data-'))
const data = openData(folder)
afterAll(async () => {
  await data.close()
  rmSync(folder, { recursive: true, force: true })
})

test('rolls back only the failed one of several changes in a commit', async () => {
  const change = (address: string, fails?: boolean) =>
    data.batchedTransaction(() => {
      const id = data.nextId('email')
      data.addresses.put(address, id)
      if (fails) throw new Error(`Not ${address}`)
      return id
    })
  const changes = [change('ann'), change('bob', true), change('cleo')]
  expect(data.addresses.getKeysCount()).toBe(0)
  const results = await Promise.allSettled(changes)

  expect(results).toMatchObject([{ value: 1 }, { reason: { message: 'Not bob' } }, { value: 2 }])
  expect([...data.addresses.getRange()]).toEqual([
    { key: 'ann', value: 1 },
    { key: 'cleo', value: 2 },
  ])
})

test('rejects and rolls back a change that returns a promise', async () => {
  const work = () => data.addresses.put('dana', 4)
  expect(() => data.transaction(work)).toThrow('must not return a promise')
  await expect(data.batchedTransaction(work)).rejects.toThrow('must not return a promise')
  expect(data.addresses.get('dana')).toBeUndefined()
})
