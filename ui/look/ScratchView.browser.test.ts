import '#ui/styles/index.css'
import { h } from 'vue'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { hasUnsavedText } from '#ui/kit/forms/unsavedTexts.ts'
import { mount } from '#ui/testing.ts'
import ScratchView from './ScratchView.vue'

test('a look that contains a box counts as unsaved', async () => {
  await page.viewport(1200, 800)
  const { find } = await mount({ render: () => h('div', { style: 'height: 500px' }, h(ScratchView)) })
  const area = find('.torvel-renderer')!
  const choose = async (option: string) => {
    await userEvent.click(area, { button: 'right', position: { x: 200, y: 200 } })
    await page.getByRole('menuitem', { name: option }).click()
  }
  expect(hasUnsavedText()).toBe(false)
  await choose('Create Element')
  expect(hasUnsavedText()).toBe(true)
  await choose('Delete Element')
  expect(hasUnsavedText()).toBe(false)
})
