import '#ui/styles/index.css'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import Phone from './phone.show.vue'

test('keeps the focus in the text, and so the soft keyboard, when the disabled Undo button is pressed', async () => {
  const { find } = await mount(Phone)
  await expect.poll(() => find('[contenteditable=true]')).not.toBeNull()
  const text = find('[contenteditable=true]')!
  await userEvent.click(text)
  await userEvent.keyboard('a')
  const undo = find('[aria-label=Undo]')!
  for (const isDisabled of [false, true]) {
    await expect.poll(() => undo.matches(':disabled')).toBe(isDisabled)
    await userEvent.click(undo, { force: true })
  }
  expect([text.textContent, document.activeElement]).toEqual(['', text])
})
