import '#ui/styles/index.css'
import { DialogTitle } from 'reka-ui'
import { type Component, h } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import { useAppLayoutStore } from '../base/appLayout.ts'
import Overlay from '../overlay/Overlay.vue'
import OverlayLayer from '../overlay/OverlayLayer.vue'
import CTXMenu from './CTXMenu.vue'
import DDMenu from './DDMenu.vue'
import type { MenuConfig } from './menu.ts'

const chosen = vi.fn()
const Preview: Component = { props: ['anchor', 'text'], render: () => h('div', { id: 'preview' }, 'preview') }
const config: MenuConfig = {
  label: 'Menu',
  options: [
    {
      label: 'First',
      options: [
        { label: 'Plain', onSelect: () => chosen('Plain') },
        { label: 'Disabled', disabled: true, onSelect: () => chosen('Disabled') },
        { label: 'More', subOptions: [{ label: 'Inner', onSelect: () => chosen('Inner') }] },
        { label: 'Locked', disabled: true, subOptions: [{ label: 'Hidden' }] },
        { label: 'Idle', disabled: true },
      ],
    },
    { options: [{ label: 'Shown', preview: { component: Preview } }] },
  ],
}
const wide = () => page.viewport(1200, 800)
const narrow = () => page.viewport(500, 800)
const button = () => h('button', { id: 'trigger' }, 'Trigger')
const open = (menu: Component, props = {}) => mount(menu, { config, ...props }, { slots: { trigger: button } })
const shown = (label: string) => [...document.querySelectorAll('.popover__option')].find(el => el.textContent === label)
const press = (label: string) => userEvent.click(shown(label)!)
const trigger = () => document.getElementById('trigger')!

beforeEach(async () => {
  chosen.mockClear()
  await wide()
})

test.each([
  ['context', CTXMenu, 'right'],
  ['drop-down', DDMenu, 'left'],
] as const)('a %s menu opens by mouse, and an option is selected by keyboard', async (_, menu, which) => {
  await open(menu)
  await userEvent.click(trigger(), { button: which })
  await expect.poll(() => shown('Plain')).toBeTruthy()
  expect(document.querySelectorAll('.popover__separator')).toHaveLength(1)

  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowRight}')
  await expect.poll(() => shown('Inner')).toBeTruthy()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => shown('Plain')).toBeUndefined()
  expect(chosen.mock.calls).toEqual([['Inner']])
  await expect.poll(() => document.activeElement).toBe(trigger())
})

test('a held key selects nothing in the menu that it has opened', async () => {
  await open(DDMenu)
  trigger().focus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => document.activeElement).toBe(shown('Plain'))
  const repeat = new KeyboardEvent('keydown', { key: 'Enter', repeat: true, bubbles: true, cancelable: true })
  shown('Plain')!.dispatchEvent(repeat)
  expect(chosen).not.toHaveBeenCalled()
})

test.each([
  ['wide', wide, ['Locked', 'Idle']],
  ['narrow', narrow, ['Idle']],
] as const)(
  'in a %s window, disables only options without an action or with a floating sub-menu',
  async (_, size, off) => {
    await size()
    await open(DDMenu)
    await userEvent.click(trigger())
    await expect.poll(() => shown('Disabled')).toBeTruthy()
    const options = [...document.querySelectorAll('.popover__option:is(:disabled, [data-disabled])')]
    expect(options.map(({ textContent }) => textContent)).toEqual(off)
    await press('Disabled')
    expect(chosen).toHaveBeenCalledWith('Disabled')
  },
)

test('a click inside a menu keeps it open, and the next one outside closes it', async () => {
  await open(DDMenu)
  await userEvent.click(trigger())
  await expect.poll(() => shown('Plain')).toBeTruthy()
  await userEvent.click(document.querySelector('.popover__label')!)
  expect(shown('Plain')).toBeTruthy()
  await userEvent.click(document.documentElement, { position: { x: 1100, y: 700 } })
  await expect.poll(() => shown('Plain')).toBeUndefined()
})

test.each([CTXMenu, DDMenu])('a disabled menu stays closed', async menu => {
  await open(menu, { disabled: true })
  for (const which of ['left', 'right'] as const) await userEvent.click(trigger(), { button: which, force: true })
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(shown('Plain')).toBeUndefined()
})

test.each([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ['a click outside', () => userEvent.click(document.documentElement, { position: { x: 5, y: 5 } })],
])('in a dialog, %s closes only the menu', async (_, leave) => {
  await mount(OverlayLayer)
  const Dialog = () =>
    h(Overlay, null, () => [h(DialogTitle, () => 'Dialog'), h(DDMenu, { config }, { trigger: button })])
  useAppLayoutStore().setOverlay(Dialog)
  for (const isOpen of [true, false]) {
    await expect.poll(trigger).toBeTruthy()
    if (isOpen) {
      await userEvent.click(trigger())
      await expect.poll(() => shown('Plain')).toBeTruthy()
    }
    await leave()
    await expect.poll(() => shown('Plain')).toBeUndefined()
    await new Promise(resolve => setTimeout(resolve, 250))
    expect(trigger() !== null).toBe(isOpen)
  }
})

test('shows a preview while its option is hovered in an open menu', async () => {
  const preview = () => document.getElementById('preview')
  await open(DDMenu)
  await userEvent.click(trigger())
  await expect.poll(() => shown('Shown')).toBeTruthy()
  expect(preview()).toBeNull()
  await userEvent.hover(shown('Shown')!)
  await expect.poll(preview).not.toBeNull()
  await userEvent.hover(shown('Plain')!)
  await expect.poll(preview).toBeNull()
  await userEvent.hover(shown('Shown')!)
  await expect.poll(preview).not.toBeNull()
  await userEvent.keyboard('{Escape}')
  await expect.poll(preview).toBeNull()
})

/** Opens a menu and its sub-menu in a narrow window. */
async function openInnerDrawer() {
  await narrow()
  await open(DDMenu)
  await userEvent.click(trigger())
  await expect.poll(() => shown('More')).toBeTruthy()
  await press('More')
  await expect.poll(() => shown('Inner')).toBeTruthy()
}

test('in a narrow window, opens the menu as a drawer, and its sub-menu as another one above', async () => {
  await openInnerDrawer()
  await press('Inner')
  await expect.poll(() => shown('Inner')).toBeUndefined()
  await press('Plain')
  await expect.poll(() => shown('Plain')).toBeUndefined()
  expect(chosen.mock.calls).toEqual([['Inner'], ['Plain']])
})

test('ignores the rest of the long press that has opened a menu', async () => {
  await narrow()
  await open(CTXMenu)
  const finger = { bubbles: true, cancelable: true, pointerType: 'touch' }
  trigger().dispatchEvent(new PointerEvent('pointerdown', finger))
  // A finger always moves a little.
  trigger().dispatchEvent(new PointerEvent('pointermove', { ...finger, clientX: 5 }))
  await expect.poll(() => shown('Plain')).toBeTruthy()
  // The browser would open its own menu, or select the option that has appeared below the finger.
  for (const kind of ['contextmenu', 'click'])
    expect(shown('Plain')!.dispatchEvent(new PointerEvent(kind, finger))).toBe(false)
  expect(chosen).not.toHaveBeenCalled()
  await press('Plain')
  expect(chosen).toHaveBeenCalledWith('Plain')
})

test('a menu at a given point does not open the menu of the browser', async () => {
  const opened = new Promise<Event>(resolve => addEventListener('contextmenu', resolve, { capture: true, once: true }))
  await open(CTXMenu, { xPos: 100, yPos: 100 })
  await expect.poll(() => shown('Plain')).toBeTruthy()
  expect(await opened).not.toBeInstanceOf(MouseEvent)
})

test('a double click outside the drawer of a sub-menu closes only the sub-menu', async () => {
  await openInnerDrawer()
  await new Promise(resolve => setTimeout(resolve, 400))
  await userEvent.dblClick(document.documentElement, { position: { x: 400, y: 5 }, force: true })
  await expect.poll(() => shown('Inner')).toBeUndefined()
  await new Promise(resolve => setTimeout(resolve, 400))
  expect(shown('Plain')).toBeTruthy()
})
