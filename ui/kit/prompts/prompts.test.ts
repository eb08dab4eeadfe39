import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { useAlertStore } from '#client/stores/alert.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { mount } from '#ui/testing.ts'
import OverlayLayer from '../overlay/OverlayLayer.vue'
import { openConfirmDelete } from './openConfirmDelete.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function ask(onDelete: (close: () => void) => unknown, options?: Parameters<typeof openConfirmDelete>[3]) {
  const { root } = await mount(OverlayLayer)
  openConfirmDelete('Delete Captain', 'Are you sure?', onDelete, options)
  await nextTick()
  const answers = () => [...root.querySelectorAll<HTMLButtonElement>('.multi-prompt-option')]
  return { answers, confirm: () => answers()[0]!.click(), icon: () => answers()[0]!.querySelector('i')?.className }
}

test('allows another attempt after a failed deletion, and closes after a successful one', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  let attempts = 0
  const { answers, confirm, icon } = await ask(
    async close => {
      await new Promise(resolve => setTimeout(resolve, 100))
      if (++attempts === 1) throw new Error('Refused')
      close()
    },
    { async: true },
  )
  const areDisabled = () => answers().map(({ disabled }) => disabled)
  expect(icon()).toContain('trash')
  confirm()
  await vi.advanceTimersByTimeAsync(50)
  expect([areDisabled(), answers()[0]!.querySelector('.spinner') !== null]).toEqual([[true, true], true])
  await vi.advanceTimersByTimeAsync(100)
  expect(areDisabled()).toEqual([false, false])
  expect(useAlertStore().alerts).toHaveLength(1)
  confirm()
  await vi.advanceTimersByTimeAsync(1000)
  expect(useAppLayoutStore().overlays).toEqual([])
})

test('shows no trash icon with a custom label', async () => {
  const { answers, icon } = await ask(() => {}, { deletePrompt: 'Block' })
  expect(answers().map(({ textContent }) => textContent!.trim())).toEqual(['Block', 'Cancel'])
  expect(icon()).toBeUndefined()
})
