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

/** A button that opens a surface with another button in it. */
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

test('a popover floats below its anchor; Escape closes it and gives the focus back', async () => {
  const { find, closed, isOpen } = await withSurface()
  const [opener, popover] = [find('#opener')!, find('.popover')!]
  const distance = () => popover.getBoundingClientRect().top - opener.getBoundingClientRect().bottom
  await expect.poll(() => Math.floor(distance())).toBe(8)
  await expect.poll(() => document.activeElement?.id).toBe('inside')
  await userEvent.keyboard('{Escape}')
  await expect.poll(isOpen).toBe(false)
  expect([closed.mock.calls.length, document.activeElement]).toEqual([1, opener])
})

test('a click beside a popover closes it, but not the second one of a double click', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1000)
  onTestFinished(() => clock.mockRestore())
  const { find, root, closed, isOpen } = await withSurface()
  const press = () => root.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerType: 'mouse' }))
  press()
  await pause(300)
  expect(isOpen()).toBe(true)
  clock.mockReturnValue(1300)
  // The first one may also have made the popover smaller.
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

test('what opened a popover closes it too, but not by the second click of a double one', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1000)
  onTestFinished(() => clock.mockRestore())
  const { find, closed, isOpen } = await withSurface()
  await userEvent.click(find('#opener')!)
  await pause(300)
  expect(isOpen()).toBe(true)
  clock.mockReturnValue(1300)
  // However slow the hand is.
  find('#opener')!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 2 }))
  await pause(300)
  expect(isOpen()).toBe(true)
  await userEvent.click(find('#opener')!)
  await expect.poll(isOpen).toBe(false)
  expect(closed).toHaveBeenCalledOnce()
})

test('a popover is seen to come and to go, and leaves the page its focus and its clicks at once', async () => {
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

test('in a narrow window the same slides in from below', async () => {
  await page.viewport(600, 700)
  const { find, closed, isOpen } = await withSurface()
  await expect.poll(() => find('.drawer__content--bottom')!.getBoundingClientRect().bottom).toBe(window.innerHeight)
  await userEvent.keyboard('{Escape}')
  await expect.poll(isOpen).toBe(false)
  expect([closed.mock.calls.length, document.activeElement?.id]).toEqual([1, 'opener'])
})

test('a closed drawer slides away, and leaves the page its focus and its clicks at once', async () => {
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

test('a drawer has a button to close it that is only heard', async () => {
  await page.viewport(600, 700)
  const { find, isOpen } = await withSurface()
  const close = page.getByRole('button', { name: 'Close' }).element() as HTMLElement
  expect([close.tabIndex, document.activeElement]).toEqual([-1, find('#inside')])
  close.click()
  await expect.poll(isOpen).toBe(false)
})

test('Escape closes an open drawer once, and is told to the owner of a closed one', async () => {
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
])('a button of a drawer leads where it says (%#)', async (props, href) => {
  const { el } = await mount(SectionDrawerButton, { title: 'Groups', ...props })
  expect(el.getAttribute('href')).toBe(href)
})

test('above the keyboard of a phone, a drawer at the top covers no more of the page than before', async () => {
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
