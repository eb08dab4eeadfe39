import { expect, test, vi } from 'vitest'
import { useAssetStore } from '#client/stores/asset.ts'
import { mount } from '#ui/testing.ts'
import { useUnsavedChangesWarning } from './useUnsavedChangesWarning.ts'

test('prevents closing during an upload, and restarting for an update while the user is typing', async () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  await mount({
    setup() {
      useUnsavedChangesWarning()
      return () => null
    },
  })
  /** Dispatches the event that the shell sends before a restart. Returns whether the page allows it. */
  const mayGo = () => dispatchEvent(new Event('beforeunload', { cancelable: true }))
  expect(mayGo()).toBe(true)

  const assets = useAssetStore()
  assets.uploading = 1
  expect(mayGo()).toBe(false)
  assets.uploading = 0
  expect(mayGo()).toBe(true)

  dispatchEvent(new Event('input'))
  expect(mayGo()).toBe(false)
  vi.advanceTimersByTime(10_000)
  expect(mayGo()).toBe(true)
  vi.useRealTimers()
})
