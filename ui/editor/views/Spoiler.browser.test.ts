import '#ui/styles/index.css'
import { expect, onTestFinished, test } from 'vitest'
import { cdp } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import Spoiler from './Spoiler.vue'

test('shows that there is hidden text in high-contrast mode, too', async () => {
  const force = (value: string) =>
    cdp().send('Emulation.setEmulatedMedia', { features: [{ name: 'forced-colors', value }] })
  onTestFinished(async () => void (await force('none')))
  await force('active')
  const { find } = await mount(Spoiler, {}, { slots: { default: () => 'The gardener' } })
  expect(getComputedStyle(find('.spoiler')!).backgroundColor).toBe('rgb(0, 0, 0)')
})
