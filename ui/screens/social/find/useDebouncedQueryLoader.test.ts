import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useDebouncedQueryLoader } from './useDebouncedQueryLoader.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function search(text: string, delays: Record<string, number>) {
  const query = ref(text)
  const load = vi.fn(async (asked: string) => {
    await new Promise(resolve => setTimeout(resolve, delays[asked] ?? 0))
    if (asked === 'bad') throw new Error('refused')
    return [`found ${asked}`]
  })
  const state = effectScope().run(() => useDebouncedQueryLoader(query, load))!
  async function type(next: string, wait = 1000) {
    query.value = next
    await nextTick()
    await vi.advanceTimersByTimeAsync(wait)
  }
  return { ...state, load, type }
}

test('ignores a late response to an earlier query', async () => {
  const { results, loading, type } = search('', { slow: 5000 })
  await type('slow', 500)
  expect(loading.value).toBe(true)
  await type('quick')
  expect([results.value, loading.value]).toEqual([['found quick'], false])
  await vi.advanceTimersByTimeAsync(5000)
  expect(results.value).toEqual(['found quick'])
})

test('clears an error on the next search', async () => {
  const { results, loadError, type } = search('', {})
  await type('bad')
  expect(loadError.value).not.toBeNull()
  await type('good')
  expect([results.value, loadError.value]).toEqual([['found good'], null])
})

test('sends no request for a blank query', async () => {
  const { load, loading, type } = search('', {})
  await type('  ')
  expect([load.mock.calls.length, loading.value]).toEqual([0, false])
})
