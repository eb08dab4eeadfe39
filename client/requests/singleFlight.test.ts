import { expect, it, vi } from 'vitest'
import { singleFlight } from './singleFlight.ts'

it('shares one run for each key, and starts a new one after it has ended', async () => {
  const work = vi.fn(async (key: number) => {
    if (key < 0) throw new Error('no')
    return { key }
  })
  const request = singleFlight(work)
  const [a, b, other] = await Promise.all([request(7), request(7), request(8)])
  expect(a).toBe(b)
  expect(other).not.toBe(a)
  expect(await request(7)).not.toBe(a)
  expect(work).toHaveBeenCalledTimes(3)
  await expect(request(-1)).rejects.toThrow('no')
  await expect(request(-1)).rejects.toThrow('no')
  expect(work).toHaveBeenCalledTimes(5)
})
