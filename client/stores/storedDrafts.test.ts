import { expect, it, vi } from 'vitest'
import * as P from '#protocol'

const draft = new P.Display.Element()
/** The drafts of another window, which has the same storage and nothing else in common. */
const openWindow = () => {
  vi.resetModules()
  return import('./storedDrafts.ts')
}

it('forgets the drafts of a window that was signed out, and leaves those of the next user', async () => {
  const kept = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
  })
  const asleep = await openWindow()
  asleep.storeDraft('1/chat', draft)
  const next = await openWindow()
  next.forgetStoredDrafts()
  expect(kept.size).toBe(0)

  next.storeDraft('2/chat', draft)
  asleep.forgetStoredDrafts()
  expect([...next.retrieveStoredDrafts().keys()]).toEqual(['2/chat'])
  vi.unstubAllGlobals()
})
