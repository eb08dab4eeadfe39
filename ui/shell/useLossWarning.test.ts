import { expect, test, vi } from 'vitest'
import { useAssetStore } from '#client/stores/asset.ts'
import { mount } from '#ui/testing.ts'
import { useLossWarning } from './useLossWarning.ts'

test('the page goes only when nothing would be lost, and for an update only when nobody types', async () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  await mount({
    setup() {
      useLossWarning()
      return () => null
    },
  })
  /** The shell asks with an event of its own, too. */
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
