import '../../styles/index.css'
import { DialogTitle } from 'reka-ui'
import { type Component, h, nextTick, ref, Teleport } from 'vue'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { mount } from '../../testing.ts'
import DDMenu from '../menus/DDMenu.vue'
import Overlay from '../overlay/Overlay.vue'
import OverlayLayer from '../overlay/OverlayLayer.vue'
import Popover from '../surfaces/Popover.vue'
import { useAppLayoutStore } from './appLayout.ts'
import { PASS_ON, useKeys } from './useKeys.ts'

type Options = Parameters<typeof useKeys>[1]
/** Listeners that were called, and their keys, since the last `press`. */
const calls: string[] = []
async function press(keys: string) {
  await userEvent.keyboard(keys)
  return calls.splice(0)
}
const KEYS = ['Escape', 'Delete', 'ArrowDown', 'Enter', 'x', 'Mod+1', 'Mod+c']
/** Creates a component that handles `KEYS`. */
const listener = (
  name: string,
  options?: Options,
  children: () => unknown = () => null,
  returned?: unknown,
): Component => ({
  setup() {
    const handlerOf = (key: string) => () => {
      calls.push(`${name} ${key}`)
      return returned
    }
    useKeys(Object.fromEntries(KEYS.map(key => [key, handlerOf(key)])), options)
    return children
  },
})

test('calls the latest opened listener first, and inner components before outer ones', async () => {
  const [isOpen, isPassing] = [ref(false), ref(false)]
  const inner = listener('inner')
  const all = [
    listener('early', { when: isOpen }),
    listener('outer', {}, () => h(inner)),
    listener('passing', { when: isPassing }, undefined, PASS_ON),
  ]
  await mount({ render: () => all.map(each => h(each)) })
  expect(await press('{Escape}')).toEqual(['inner Escape'])
  isOpen.value = true
  await nextTick()
  expect(await press('{Escape}')).toEqual(['early Escape'])
  isPassing.value = true
  await nextTick()
  expect(await press('{Escape}')).toEqual(['passing Escape', 'early Escape'])
  isOpen.value = false
  await nextTick()
  expect(await press('{Escape}')).toEqual(['passing Escape', 'inner Escape'])
})

test('leaves editing keys to the focused field, except for listeners with `anywhere`', async () => {
  const isOpen = ref(false)
  const [tools, select] = [listener('tools'), listener('select', { when: isOpen, anywhere: true })]
  const { find } = await mount({ render: () => [h(tools), h(select), h('input'), h('button')] })
  const field = find<HTMLInputElement>('input')!
  const all = '{Delete}{ArrowDown}x{Control>}c{/Control}{Control>}1{/Control}{Escape}'
  await userEvent.click(field)
  expect(await press(all)).toEqual(['tools Mod+1', 'tools Escape'])
  expect(field.value).toBe('x')
  isOpen.value = true
  await nextTick()
  expect(await press('x{ArrowDown}{Enter}')).toEqual(['select x', 'select ArrowDown', 'select Enter'])
  expect(field.value).toBe('x')
  isOpen.value = false
  find('button')!.focus()
  expect(await press('x{Delete}')).toEqual(['tools x', 'tools Delete'])
  // The focused element can consume any key.
  find('button')!.addEventListener('keydown', event => event.preventDefault())
  expect(await press('x{Escape}')).toEqual([])
})

const button = () => h('button', { id: 'inside' }, 'inside')
const config = { label: 'Menu', options: [{ options: [{ label: 'Plain' }] }] }
const Dialog: Component = { render: () => h(Overlay, () => [h(DialogTitle, () => 'Title'), button()]) }
const openDialog = () => useAppLayoutStore().setOverlay(Dialog)

test.each<[string, () => unknown]>([
  ['dialog', () => h('button', { id: 'trigger', onClick: openDialog }, 'open')],
  ['menu', () => h(DDMenu, { config }, { trigger: () => h('button', { id: 'trigger' }, 'open') })],
  [
    'popover',
    () => {
      const show = ref(false)
      return h({
        render: () => [
          h('button', { id: 'trigger', onClick: () => (show.value = true) }, 'open'),
          h(Popover, { show: show.value, onClose: () => (show.value = false) }, button),
        ],
      })
    },
  ],
])('an open %s blocks the keys of the page, and closes on Escape', async (_, surface) => {
  const content = surface()
  const tools = listener('tools')
  const { find } = await mount({ render: () => [h(tools), content as never, h(OverlayLayer)] })
  const leaving = '[data-state=closed], [class*=-leave-active], [class*=-leave-active] *'
  const isOpen = () => Boolean(find(`:is([role=dialog], [role=menu]):not(${leaving})`))
  await userEvent.click(find('#trigger')!)
  await expect.poll(isOpen).toBe(true)
  // This Escape only cancels the composition of an input method.
  const giveUp = new KeyboardEvent('keydown', { key: 'Escape', isComposing: true, bubbles: true, cancelable: true })
  document.activeElement!.dispatchEvent(giveUp)
  await nextTick()
  expect(isOpen()).toBe(true)
  expect(await press('{Delete}{Escape}')).toEqual([])
  await expect.poll(isOpen).toBe(false)
  expect(await press('{Delete}{Escape}')).toEqual(['tools Delete', 'tools Escape'])
})

test('calls listeners inside a dialog before it closes, but not those of a page loaded behind it', async () => {
  const isLate = ref(false)
  const [page, part] = [listener('page'), listener('part')]
  const { find } = await mount({ render: () => [h('main', isLate.value ? h(page) : []), h(OverlayLayer)] })
  useAppLayoutStore().setOverlay({ render: () => h(Overlay, () => [h(DialogTitle, () => 'Title'), button(), h(part)]) })
  await expect.poll(() => document.activeElement?.id).toBe('inside')
  isLate.value = true
  await nextTick()
  expect(await press('{Escape}')).toEqual(['part Escape'])
  expect(find('[role=dialog][data-state=open]')).not.toBeNull()
})

test('calls the listeners of a menu that is rendered into another layer', async () => {
  const isOpen = ref(false)
  const menu = listener('menu', {}, () => h(Teleport, { to: 'body', defer: true }, h('div', { role: 'menu' })))
  const tools = listener('tools')
  await mount({ render: () => [h(tools), isOpen.value ? h(menu) : null] })
  isOpen.value = true
  await nextTick()
  expect(await press('{ArrowDown}{Escape}')).toEqual(['menu ArrowDown', 'menu Escape'])
})

test('calls no listeners below a notice that covers the page, not even later ones', async () => {
  const isCovered = ref(true)
  const notice = listener('notice', { coversPage: true })
  const tools = listener('tools', { anywhere: true })
  const { find } = await mount({
    render: () => [h(OverlayLayer), isCovered.value ? h(notice) : null, h(tools)],
  })
  openDialog()
  const isOpen = () => Boolean(find('[role=dialog][data-state=open]'))
  await expect.poll(isOpen).toBe(true)
  expect(await press('{Escape}{Delete}x')).toEqual(['notice Escape', 'notice Delete', 'notice x'])
  await nextTick()
  expect(isOpen()).toBe(true)
  isCovered.value = false
  await nextTick()
  await press('{Escape}')
  await expect.poll(isOpen).toBe(false)
})
