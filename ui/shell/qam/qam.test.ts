import type { DetachedWindowAPI } from 'happy-dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { h } from 'vue'
import { APP_LAYER_ID } from '#ui/kit/base/layers.ts'
import QAMMenu from '#ui/kit/menus/QAMMenu.vue'
import { mount } from '#ui/testing.ts'
import QAM from './QAM.vue'

declare const happyDOM: DetachedWindowAPI
beforeEach(() => happyDOM.setViewport({ width: 1280 }))

const press = (key: string, more: KeyboardEventInit = {}) => {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more })
  ;(document.activeElement ?? document.body).dispatchEvent(event)
  return event
}
const actions = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ title: `Thing ${index}`, icon: 'plus', onClick: vi.fn() }))

async function openMenu(count: number) {
  const items = actions(count)
  const toggle = vi.fn()
  const { root, set } = await mount(QAMMenu, { items, open: true, onToggleOpen: toggle })
  const focused = () =>
    [...root.querySelectorAll('.qam-item-button')].findIndex(item => item.matches('[class*=--focused]'))
  async function follow(...keys: string[]) {
    const stops: number[] = []
    for (const key of keys) {
      press(key.replace('Back', ''), { shiftKey: key.startsWith('Back') })
      await vi.waitFor(() => {})
      stops.push(focused())
    }
    return stops
  }
  return { follow, items, root, set, toggle }
}

test('supports keyboard navigation in two columns', async () => {
  const { follow, items, toggle } = await openMenu(5)
  expect(await follow('ArrowDown', 'ArrowRight', 'ArrowDown', 'ArrowDown', 'ArrowUp', 'ArrowUp', 'ArrowLeft')).toEqual([
    0, 1, 3, 3, 1, 1, 0,
  ])
  expect(await follow('Tab', 'Tab', 'BackTab')).toEqual([1, 2, 1])
  press('Enter')
  expect(items[1]!.onClick).toHaveBeenCalledOnce()
  expect(toggle).toHaveBeenCalledOnce()
})

test('starts at the first item each time it opens', async () => {
  const { follow, set } = await openMenu(3)
  expect(await follow('ArrowDown', 'ArrowDown')).toEqual([0, 1])
  await set({ open: false })
  await set({ open: true })
  expect(await follow('ArrowDown')).toEqual([0])
})

test('ignores the left and right arrow keys in a single column', async () => {
  const { follow } = await openMenu(3)
  expect(await follow('ArrowRight', 'ArrowDown', 'ArrowRight', 'ArrowDown')).toEqual([-1, 0, 0, 1])
  expect(press('ArrowLeft').defaultPrevented).toBe(false)
})

test('shows highlighted items first, and a message if there are no items', async () => {
  const items = actions(3)
  const { root, set } = await mount(QAMMenu, {
    items: [...items, { ...items[0], title: 'Best', highlighted: true }],
    open: true,
  })
  expect([...root.querySelectorAll('strong')].map(title => title.textContent)).toEqual([
    'Best',
    'Thing 0',
    'Thing 1',
    'Thing 2',
  ])
  await set({ items: [] })
  expect(root.textContent).toContain('Nothing to Do')
  expect(press('Enter').defaultPrevented).toBe(false)
})

test('"+" opens the menu, but not with Ctrl, in an input or while a dialog is open', async () => {
  const layer = document.createElement('div')
  layer.id = APP_LAYER_ID
  layer.innerHTML = '<input>'
  document.body.append(layer)
  const { find } = await mount(QAM)
  const isOpen = async () => {
    await vi.waitFor(() => {})
    return find('.qam__trigger')!.getAttribute('aria-expanded') === 'true'
  }
  press('+')
  expect(await isOpen()).toBe(true)
  press('Escape')
  expect(await isOpen()).toBe(false)
  press('+', { ctrlKey: true })
  layer.querySelector('input')!.focus()
  press('+')
  expect(await isOpen()).toBe(false)
  layer.querySelector('input')!.blur()
  layer.insertAdjacentHTML('beforeend', '<div role="dialog"></div>')
  press('+')
  expect(await isOpen()).toBe(false)
  layer.remove()
})

test('closes with Escape after another page with its own menu has opened', async () => {
  const layer = document.createElement('div')
  layer.id = APP_LAYER_ID
  document.body.append(layer)
  const component = { render: () => null }
  const routes = [
    { path: '/', component },
    { path: '/groups', component, meta: { quickActionMenu: { render: () => h(QAMMenu) } } },
  ]
  const { find, router } = await mount(QAM, {}, { routes })
  const isOpen = () => find('.qam__trigger')!.getAttribute('aria-expanded')
  press('+')
  await vi.waitFor(() => expect(isOpen()).toBe('true'))
  await router.push('/groups')
  await new Promise(resolve => setTimeout(resolve))
  press('Escape')
  await vi.waitFor(() => expect(isOpen()).toBe('false'))
  layer.remove()
})

test('stays open after a double click, whose second click hits the close button', async () => {
  const layer = document.createElement('div')
  layer.id = APP_LAYER_ID
  document.body.append(layer)
  const { find } = await mount(QAM)
  const click = (button: Element, detail: number) =>
    button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))
  click(find('.qam__trigger')!, 1)
  await vi.waitFor(() => click(layer.querySelector('.qam__close-trigger')!, 2))
  expect(find('.qam__trigger')!.getAttribute('aria-expanded')).toBe('true')
  layer.remove()
})
