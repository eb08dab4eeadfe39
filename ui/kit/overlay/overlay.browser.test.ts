import '#ui/styles/index.css'
import { DialogTitle, PopoverAnchor, PopoverContent, PopoverPortal, PopoverRoot } from 'reka-ui'
import { defineComponent, h, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import { useAppLayoutStore } from '../base/appLayout.ts'
import { eventBus } from '../base/eventBus.ts'
import { OVERLAY_LAYER_ID } from '../base/layers.ts'
import { provideSoftKeyboardContext } from '../platform/softKeyboard.ts'
import ControlledDrawer from '../surfaces/ControlledDrawer.vue'
import Overlay from './Overlay.vue'
import OverlayLayer from './OverlayLayer.vue'
import ScrollableModal from './ScrollableModal.vue'

const open = ref(false)
const Dialog = defineComponent({
  props: { name: String },
  setup: props => () =>
    h(Overlay, null, () => [
      h(DialogTitle, null, () => props.name),
      h('button', { id: props.name, onClick: () => (open.value = true) }, props.name),
      h(
        PopoverRoot,
        { open: props.name === 'second' && open.value, 'onUpdate:open': value => (open.value = value) },
        () => [
          h(PopoverAnchor),
          h(PopoverPortal, { to: `#${OVERLAY_LAYER_ID}` }, () =>
            h(PopoverContent, { id: 'popover' }, () => h('button', { id: 'inside' }, 'inside')),
          ),
        ],
      ),
    ]),
})
const shown = () => ['first', 'second', 'popover'].filter(id => document.getElementById(id))

let page: Awaited<ReturnType<typeof mount>>
beforeEach(async () => {
  open.value = false
  page = await mount({
    setup() {
      provideSoftKeyboardContext()
      return () => [h('button', { id: 'page' }, 'page'), h(OverlayLayer)]
    },
  })
  page.find('#page')!.focus()
  const layout = useAppLayoutStore()
  layout.setOverlay(Dialog, { name: 'first' })
  await expect.poll(shown).toEqual(['first'])
  layout.setOverlay(Dialog, { name: 'second' })
  await expect.poll(shown).toEqual(['first', 'second'])
  await userEvent.click(page.find('#second')!)
  await expect.poll(shown).toEqual(['first', 'second', 'popover'])
})

test('Escape closes only the topmost popover or dialog', async () => {
  for (const left of [['first', 'second'], ['first'], []]) {
    await userEvent.keyboard('{Escape}')
    await expect.poll(shown).toEqual(left)
    await new Promise(resolve => setTimeout(resolve, 250))
    expect(shown()).toEqual(left)
  }
  expect(document.activeElement?.id).toBe('page')
})

test('keeps a popover above a dialog accessible to screen readers', () => {
  expect(page.find('#inside')!.closest('[aria-hidden="true"]')).toBeNull()
  expect(page.find('#page')!.closest('[aria-hidden="true"]')).not.toBeNull()
})

test('a click outside closes only the topmost popover or dialog', async () => {
  const click = () =>
    userEvent.click(document.querySelectorAll('.overlay__fade')[shown().includes('second') ? 1 : 0]!, {
      position: { x: 5, y: 5 },
      force: true,
    })
  for (const left of [['first', 'second'], ['first'], []]) {
    await click()
    await expect.poll(shown).toEqual(left)
    await new Promise(resolve => setTimeout(resolve, 250))
    expect(shown()).toEqual(left)
  }
})

test('a click outside a dialog above a drawer closes only the dialog', async () => {
  const layout = useAppLayoutStore()
  layout.$reset()
  const update = vi.fn()
  layout.setOverlay(() => h(ControlledDrawer, { open: true, inPlace: true, 'onUpdate:open': update }))
  await expect.poll(() => page.find('.drawer__content')).not.toBeNull()
  layout.setOverlay(Dialog, { name: 'first' })
  await expect.poll(shown).toEqual(['first'])
  await userEvent.click(page.find('.overlay-layer')!, { position: { x: 5, y: 5 } })
  await expect.poll(shown).toEqual([])
  expect(update).not.toHaveBeenCalled()
})

test('shows no focus ring around a dialog that is clicked and scrolled by keyboard', async () => {
  const dialog = [...document.querySelectorAll('.overlay__content')].at(-1)!
  await userEvent.click(dialog.querySelector('h2')!)
  await userEvent.keyboard('{ArrowDown}')
  await expect.poll(() => document.activeElement).toBe(dialog)
  expect(getComputedStyle(dialog).outlineStyle).toBe('none')
})

test('focuses the element with `autofocus`, and stays open on events that are handled inside', async () => {
  const layout = useAppLayoutStore()
  layout.$reset()
  const handle = (event: KeyboardEvent) => event.preventDefault()
  const Form = () =>
    h(ScrollableModal, { title: 'Edit', dialog: true }, () =>
      h('input', { id: 'name', autofocus: '', onKeydown: handle }),
    )
  layout.setOverlay(Form)
  await expect.poll(() => document.activeElement?.id).toBe('name')
  await userEvent.keyboard('{Escape}')
  await userEvent.click(page.find('.scrollable-modal__content')!)
  await new Promise(resolve => setTimeout(resolve, 300))
  expect(layout.getOverlays()).toHaveLength(1)
  // Clicked by script: on a busy machine, the dialog would close before a click by the test driver returns.
  page.find('[aria-label="Close"]')!.click()
  expect(layout.getOverlays()).toHaveLength(1)
  await expect.poll(() => layout.getOverlays()).toEqual([])
})

test('the on-screen keyboard does not cover a dialog', async () => {
  const layout = useAppLayoutStore()
  layout.$reset()
  const text = () => h('div', { style: 'height: 200vh' })
  layout.setOverlay(() => h(ScrollableModal, { title: 'Edit', dialog: true }, text))
  await expect.poll(() => page.find('.scrollable-modal')).not.toBeNull()
  eventBus.emit('KEYBOARD_DID_SHOW', { keyboardHeight: 200 })
  const end = () => page.find('.scrollable-modal')!.getBoundingClientRect().bottom
  await expect.poll(end).toBeLessThan(innerHeight - 200)
})

test('a double click closes a single dialog, and none that it has just opened', async () => {
  const layout = useAppLayoutStore()
  const beside = () => page.find('.overlay-layer')!
  await userEvent.keyboard('{Escape}')
  await userEvent.dblClick(beside(), { position: { x: 5, y: 5 } })
  await new Promise(resolve => setTimeout(resolve, 300))
  expect(shown()).toEqual(['first'])
  await userEvent.click(beside(), { position: { x: 5, y: 5 } })
  await expect.poll(shown).toEqual([])
  page.find('#page')!.addEventListener('click', () => layout.setOverlay(Dialog, { name: 'first' }), { once: true })
  await userEvent.dblClick(page.find('#page')!)
  await new Promise(resolve => setTimeout(resolve, 300))
  page.find('#first')!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 2 }))
  expect([shown(), open.value]).toEqual([['first'], false])
})

test('a double click on a button that closes its dialog counts once', async () => {
  const layout = useAppLayoutStore()
  layout.$reset()
  const answer = vi.fn((close: () => void) => close())
  const Question = ({ close }: { close(): void }) => [
    h(DialogTitle, null, () => 'Sure?'),
    h('button', { id: 'yes', onClick: () => answer(close) }, 'Yes'),
  ]
  layout.setOverlay(() => h(Overlay, null, { default: Question }))
  await expect.poll(() => document.activeElement?.id).toBe('yes')
  await userEvent.dblClick(page.find('#yes')!)
  expect(answer).toHaveBeenCalledOnce()
})

test('does not keep closed dialogs in memory', async () => {
  const layout = useAppLayoutStore()
  layout.$reset()
  const closed: WeakRef<Element>[] = []
  for (let round = 0; round < 10; round++) {
    layout.setOverlay(Dialog, { name: 'first' })
    await expect.poll(() => document.activeElement?.id).toBe('first')
    closed.push(new WeakRef(page.find('.overlay__content')!))
    // Sent by script, since the test driver keeps a reference to each clicked element.
    page.find('#first')!.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
    await userEvent.keyboard('{Escape}')
    await expect.poll(shown).toEqual([])
  }
  await cdp().send('HeapProfiler.collectGarbage')
  // The browser may still keep references to the last dialogs.
  expect(closed.filter(dialog => dialog.deref()).length).toBeLessThan(3)
})
