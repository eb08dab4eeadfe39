import '#ui/styles/index.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { h, ref, Transition } from 'vue'
import { mount } from '#ui/testing.ts'
import PlatformDrawer from '../surfaces/PlatformDrawer.vue'

const act = vi.fn()
const step = ref(0)
function next() {
  act()
  step.value++
}
const enableNext = ({ target }: Event) => ((target as HTMLButtonElement).disabled = !step.value++)
const button = (key: number) => h('button', { key, onClick: next }, 'Delete')

test.each<[string, number, () => unknown]>([
  ['the same button', 2, () => button(0)],
  ['a button that is replaced by that of the next row', 1, () => button(step.value)],
  ['a button that moves below another one', 1, () => (step.value ? [2, 1] : [1, 2]).map(button)],
  ['a button that fades out', 1, () => h(Transition, { name: 'slow' }, () => (step.value ? null : button(0)))],
  [
    'a button that the second press enables',
    1,
    () => h('span', { onPointerdown: enableNext }, [h('button', { disabled: true, onClick: act }, 'Save')]),
  ],
  ['the label of a field', 2, () => h('label', [h('input', { type: 'checkbox', onChange: next }), 'Agree'])],
  [
    'a text that is rendered as a new element',
    2,
    () => h('div', { tabindex: 0, onClick: next }, [h('p', { key: step.value }, 'Word')]),
  ],
])('a double click on %s counts %i times', async (_, times, render) => {
  act.mockClear()
  step.value = 0
  const { el } = await mount({
    render: () => h('div', [h('style', '.slow-leave-active { transition: opacity 5s }'), render() as never]),
  })
  await userEvent.dblClick(el.lastElementChild!)
  expect(act).toHaveBeenCalledTimes(times)
})

test('keeps the focus that the first click of a double click has set', async () => {
  step.value = 0
  const focusField = () => {
    step.value++
    document.querySelector('input')!.focus()
  }
  const emoji = () => (step.value ? h('p', 'A message') : h('button', { onClick: focusField }, 'Emoji'))
  const { el, find } = await mount({ render: () => h('div', [h('input'), emoji()]) })
  await userEvent.dblClick(el.lastElementChild!)
  expect([document.activeElement, String(getSelection())]).toEqual([find('input'), ''])
})

test.each([
  ['in the same place', 1, 0],
  ['elsewhere', 2, 40],
])('two quick taps, the second one %s, count as %i', async (_, times, distance) => {
  act.mockClear()
  step.value = 0
  const { find } = await mount({ render: () => button(step.value) })
  for (const [clientX, value] of [
    [0, 0],
    [distance, 380],
  ]) {
    // Vue ignores events from the millisecond in which their listener was added.
    await new Promise(requestAnimationFrame)
    const tap = new PointerEvent('click', { bubbles: true, cancelable: true, pointerType: 'touch', detail: 1, clientX })
    find('button')!.dispatchEvent(Object.defineProperty(tap, 'timeStamp', { value }))
  }
  expect(act).toHaveBeenCalledTimes(times)
})

test('a second tap elsewhere moves the focus only to a field', async () => {
  const { find } = await mount({ render: () => [button(0), h('p', 'Beside'), h('input')] })
  const tap = { bubbles: true, cancelable: true, pointerType: 'touch', detail: 1 }
  find('button')!.dispatchEvent(new PointerEvent('click', tap))
  const mayFocus = (place: string) => find(place)!.dispatchEvent(new MouseEvent('mousedown', tap))
  expect(['button', 'p', 'input'].map(mayFocus)).toEqual([true, false, true])
})

test('taps do nothing in a drawer that the first one has just opened in their place', async () => {
  await page.viewport(600, 800)
  act.mockClear()
  const drawer = ref<{ open(): void } | null>(null)
  const { find } = await mount({
    render: () => [
      h('button', { id: 'opener', onClick: () => drawer.value!.open() }, 'More'),
      h(PlatformDrawer, { ref: drawer, title: 'More' }, () => h('button', { id: 'inside', onClick: act }, 'Sign Out')),
    ],
  })
  // The page handles the first tap after two seconds.
  const opening = performance.now()
  for (const [selector, time, times] of [
    ['#opener', -2000, 0],
    ['#inside', -1000, 0],
    ['#inside', 700, 0],
    ['#inside', 1450, 1],
  ] as const) {
    await expect.poll(() => find(selector)).not.toBeNull()
    await new Promise(requestAnimationFrame)
    const tap = new PointerEvent('click', { bubbles: true, cancelable: true, pointerType: 'touch', detail: 1 })
    find(selector)!.dispatchEvent(Object.defineProperty(tap, 'timeStamp', { value: opening + time }))
    expect(act).toHaveBeenCalledTimes(times)
  }
})

test.each([1280, 600])('a held key does not press a button in the drawer that it opens (%i pixels)', async width => {
  await page.viewport(width, 800)
  const leave = vi.fn()
  const drawer = ref<{ open(): void } | null>(null)
  const { find } = await mount({
    render: () => [
      h('button', { id: 'opener', onClick: () => drawer.value!.open() }, 'More'),
      h(PlatformDrawer, { ref: drawer, title: 'More' }, () => h('button', { id: 'inside', onClick: leave }, 'Leave')),
    ],
  })
  find('#opener')!.focus()
  await userEvent.keyboard('{Enter>40/}')
  await expect.poll(() => document.activeElement?.id).toBe('inside')
  expect(leave).not.toHaveBeenCalled()
})
