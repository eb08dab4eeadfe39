import { type Component, h, nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { mount } from '#ui/testing.ts'
import ActionButton from './ActionButton.vue'
import BlockButton from './BlockButton.vue'
import CTAButton from './CTAButton.vue'
import IconButton from './IconButton.vue'
import TooltipWrapper from './TooltipWrapper.vue'

test.each<[Component, number | boolean | undefined, string | undefined]>([
  [BlockButton, 3, '3'],
  [BlockButton, 0, undefined],
  [BlockButton, -1, undefined],
  [BlockButton, undefined, undefined],
  [IconButton, 3, '3'],
  [IconButton, true, ''],
  [IconButton, false, undefined],
])('shows a badge only for a positive number or true (%#)', async (button, badge, shown) => {
  const { find } = await mount(button, { title: 'Notifications', badge })
  expect(find('[class$="__badge"]')?.textContent).toBe(shown)
})

test('sets the classes of a button by its background and variant', async () => {
  const icon = await mount(IconButton, { title: 'Add', background: 'accent' })
  expect(icon.el.classList).toContain('icon-button--background-accent')
  await icon.set({ variant: 'overlay' })
  expect(icon.el.className).not.toContain('background')
  const { el } = await mount(CTAButton, { title: 'Skip', secondary: true, muted: true })
  expect(el.className).toBe('cta-button cta-button--muted cta-button--primary')
})

test('a click on an action button neither bubbles nor submits the form', async () => {
  const [accept, row, submit] = [vi.fn(), vi.fn(), vi.fn()]
  const { find } = await mount({
    render: () =>
      h('form', { onClick: row, onSubmit: submit }, [
        h(ActionButton, { title: 'Accept', buttonType: 'submit', onClick: accept }),
      ]),
  })
  find('button')!.click()
  expect([accept, row, submit].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 0])
})

/** Renders the tooltip of a button on a device with or without support for hovering. */
async function withTooltip(hoverable: boolean) {
  vi.stubGlobal('matchMedia', (query: string) => ({
    matches: hoverable && query.includes('hover: hover'),
    addEventListener() {},
  }))
  const anchor = document.createElement('button')
  const page = await mount(TooltipWrapper, { anchor, text: 'Send' })
  const shown = () => page.find('.tooltip')?.textContent
  return { ...page, anchor, shown }
}

test('a tooltip shows while its anchor is hovered', async () => {
  const { anchor, shown } = await withTooltip(true)
  expect(shown()).toBeUndefined()
  anchor.dispatchEvent(new MouseEvent('mouseenter'))
  await expect.poll(shown).toBe('Send')
  anchor.dispatchEvent(new MouseEvent('mouseleave'))
  await expect.poll(shown).toBeUndefined()
})

test('a tooltip shows on keyboard focus until a key is pressed', async () => {
  const { anchor, shown } = await withTooltip(true)
  document.body.append(anchor)
  const isReachedByKey = vi.spyOn(anchor, 'matches').mockReturnValue(false)
  anchor.focus()
  await nextTick()
  expect(shown()).toBeUndefined()
  anchor.blur()
  isReachedByKey.mockReturnValue(true)
  anchor.focus()
  await expect.poll(shown).toBe('Send')
  anchor.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  await expect.poll(shown).toBeUndefined()
  anchor.remove()
})

test('on a touch device, a tooltip shows only with `show`', async () => {
  const { anchor, shown, set } = await withTooltip(false)
  anchor.dispatchEvent(new MouseEvent('mouseenter'))
  await set({ text: 'Sent' })
  expect(shown()).toBeUndefined()
  await set({ show: true })
  await expect.poll(shown).toBe('Sent')
})
