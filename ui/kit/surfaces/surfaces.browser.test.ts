import '#ui/styles/index.css'
import { h, nextTick, ref } from 'vue'
import { beforeEach, expect, test, vi, onTestFinished } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import { useAppLayoutStore } from '../base/appLayout.ts'
import { eventBus } from '../base/eventBus.ts'
import { provideSoftKeyboardContext } from '../platform/softKeyboard.ts'
import Drawer from './Drawer.vue'
import PlatformDrawer from './PlatformDrawer.vue'
import SectionDrawerButton from './SectionDrawerButton.vue'
import { useDrawerControls } from './useDrawerControls.ts'

beforeEach(() => page.viewport(1200, 700))
const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))

/** Mounts a button and opens its popover or drawer, which contains another button. */
async function withSurface() {
  const closed = vi.fn()
  const opener = ref<HTMLElement | null>(null)
  const shown = await mount({
    setup() {
      const { open } = useDrawerControls('drawer')
      return () => [
        h('button', { ref: opener, id: 'opener', onClick: open }, 'open'),
        h(PlatformDrawer, { ref: 'drawer', anchor: opener.value, title: 'Options', onClosed: closed }, () =>
          h('button', { id: 'inside' }, 'inside'),
        ),
      ]
    },
  })
  const isOpen = () => Boolean(shown.find('#inside'))
  await userEvent.click(shown.find('#opener')!)
  await expect.poll(isOpen).toBe(true)
  return { ...shown, closed, isOpen }
}

test('opens a popover below its anchor, and returns the focus when Escape closes it', async () => {
  const { find, closed, isOpen } = await withSurface()
  const [opener, popover] = [find('#opener')!, find('.popover')!]
  const distance = () => popover.getBoundingClientRect().top - opener.getBoundingClientRect().bottom
  await expect.poll(() => Math.floor(distance())).toBe(8)
  await expect.poll(() => document.activeElement?.id).toBe('inside')
  await userEvent.keyboard('{Escape}')
  await expect.poll(isOpen).toBe(false)
  expect([closed.mock.calls.length, document.activeElement]).toEqual([1, opener])
})

test('a click outside closes a popover, but not the second click of a double click', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1000)
  onTestFinished(() => clock.mockRestore())
  const { find, root, closed, isOpen } = await withSurface()
  const press = () => root.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerType: 'mouse' }))
  press()
  await pause(300)
  expect(isOpen()).toBe(true)
  clock.mockReturnValue(1300)
  // The first click may also have made the popover smaller.
  find('.popover')!.style.height = '10px'
  await pause(50)
  press()
  await pause(300)
  expect(isOpen()).toBe(true)
  clock.mockReturnValue(1600)
  press()
  await expect.poll(isOpen).toBe(false)
  expect(closed).toHaveBeenCalledOnce()
})

test('the button of a popover also closes it, but not with the second click of a double click', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1000)
  onTestFinished(() => clock.mockRestore())
  const { find, closed, isOpen } = await withSurface()
  await userEvent.click(find('#opener')!)
  await pause(300)
  expect(isOpen()).toBe(true)
  clock.mockReturnValue(1300)
  // Also after a slow double click.
  find('#opener')!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 2 }))
  await pause(300)
  expect(isOpen()).toBe(true)
  await userEvent.click(find('#opener')!)
  await expect.poll(isOpen).toBe(false)
  expect(closed).toHaveBeenCalledOnce()
})

test('a popover fades in and out, but releases focus and clicks as soon as it closes', async () => {
  let moves = 0
  const count = ({ target }: Event) => void (moves += Number((target as Element).matches('.popover')))
  document.addEventListener('transitionstart', count)
  onTestFinished(() => document.removeEventListener('transitionstart', count))
  const { find, isOpen } = await withSurface()
  const panel = find('[role=dialog]')!
  await expect.poll(() => moves).toBe(1)
  find('#inside')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }))
  await nextTick()
  const { x, y } = panel.getBoundingClientRect()
  expect([isOpen(), document.activeElement?.id]).toEqual([true, 'opener'])
  expect(panel.contains(document.elementFromPoint(x + 5, y + 5))).toBe(false)
  expect(page.getByRole('dialog').elements()).toEqual([])
  await expect.poll(isOpen).toBe(false)
  expect(moves).toBe(2)
})

test('in a narrow window, opens a drawer at the bottom instead of a popover', async () => {
  await page.viewport(600, 700)
  const { find, closed, isOpen } = await withSurface()
  await expect.poll(() => find('.drawer__content--bottom')!.getBoundingClientRect().bottom).toBe(window.innerHeight)
  await userEvent.keyboard('{Escape}')
  await expect.poll(isOpen).toBe(false)
  expect([closed.mock.calls.length, document.activeElement?.id]).toEqual([1, 'opener'])
})

test('a drawer slides out, but releases focus and clicks as soon as it closes', async () => {
  await page.viewport(600, 700)
  const { find, isOpen } = await withSurface()
  const panel = find('.drawer__content')!
  await expect.poll(() => panel.getAnimations()).toEqual([])
  const moved = vi.fn()
  panel.addEventListener('transitionstart', moved)
  find('#inside')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }))
  await nextTick()
  expect([isOpen(), document.activeElement?.id]).toEqual([true, 'opener'])
  expect(document.elementFromPoint(300, 690)!.closest('.drawer__content, .drawer__overlay')).toBeNull()
  expect(page.getByRole('dialog').elements()).toEqual([])
  await expect.poll(isOpen).toBe(false)
  expect(moved).toHaveBeenCalledOnce()
})

test('a drawer has a close button for screen readers only', async () => {
  await page.viewport(600, 700)
  const { find, isOpen } = await withSurface()
  const close = page.getByRole('button', { name: 'Close' }).element() as HTMLElement
  expect([close.tabIndex, document.activeElement]).toEqual([-1, find('#inside')])
  close.click()
  await expect.poll(isOpen).toBe(false)
})

test('Escape closes an open drawer once, and emits `close` for a closed one', async () => {
  const events: string[] = []
  const { set, find } = await mount(Drawer, {
    open: false,
    title: 'More',
    onClose: () => events.push('close'),
    'onUpdate:open': async (open: boolean) => {
      events.push(`update ${open}`)
      await set({ open })
    },
  })
  await userEvent.keyboard('{Escape}')
  expect(events).toEqual(['close'])
  await set({ open: true })
  await expect.poll(() => find('.drawer__content')).toBeTruthy()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => find('.drawer__content')).toBeNull()
  expect([events, useAppLayoutStore().drawerOpen]).toEqual([['close', 'update false', 'close'], false])
})

test.each([
  [{ external: 'https://example.com/', route: '/groups' }, 'https://example.com/'],
  [{ route: '/groups' }, '/groups'],
  [{}, null],
  [{ route: '/groups', disabled: true }, null],
])('a drawer button links to its external URL or route (%#)', async (props, href) => {
  const { el } = await mount(SectionDrawerButton, { title: 'Groups', ...props })
  expect(el.getAttribute('href')).toBe(href)
})

test('a drawer at the top keeps its height when the on-screen keyboard opens', async () => {
  const { find } = await mount({
    setup() {
      provideSoftKeyboardContext()
      return () => h(Drawer, { open: true, direction: 'top', title: 'Search' }, () => h('input'))
    },
  })
  await expect.poll(() => find('.drawer__content input')).not.toBeNull()
  const { offsetHeight } = find('.drawer__content')!
  eventBus.emit('KEYBOARD_DID_SHOW', { keyboardHeight: 300 })
  await nextTick()
  expect(find('.drawer__content')!.offsetHeight).toBe(offsetHeight)
})
