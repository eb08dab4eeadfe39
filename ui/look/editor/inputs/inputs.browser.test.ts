import '#ui/styles/index.css'
import axe from 'axe-core'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { box, showLook } from '../../testing.ts'
import type { InputState, TextAreaInputState, TextInputState } from '../../values/inputState.ts'
import { InputKind, ToolMode } from '../../values/kinds.ts'
import { pixels } from '../../values/units.ts'

beforeEach(() => page.viewport(1000, 600))
const FIELD = { isFocused: false, placeholder: 'Name', readonly: false, selectionStart: null, selectionEnd: null }
async function showInput(input: { kind: InputKind } & Record<string, unknown>) {
  const { area, boxes, drawn, rendering } = await showLook(box(100, 100, 200, 100))
  const [node] = boxes()
  rendering.change(node!, () => (node!.inputState = { ...FIELD, selectionDirection: null, ...input } as InputState))
  await drawn()
  const click = (x: number, y: number) => userEvent.click(area, { position: { x: 100 + x, y: 100 + y } })
  return {
    area,
    click,
    drawn,
    node: node!,
    rendering,
    selected: rendering.selectedNodeIds,
    state: () => node!.inputState,
  }
}

test('typing inserts text where a text field on the canvas was clicked', async () => {
  const { area, click, selected, state } = await showInput({ kind: InputKind.TextInput, text: 'wide' })
  await click(9, 20)
  await userEvent.keyboard('a ')
  expect(state()).toMatchObject({ text: 'a wide', isFocused: true, selectionStart: 2 })
  await userEvent.keyboard('{Shift>}{End}{/Shift}')
  await expect.poll(state).toMatchObject({ selectionStart: 2, selectionEnd: 6 })
  expect(selected.value.size).toBe(0)
  await userEvent.dblClick(area, { position: { x: 130, y: 120 } })
  await userEvent.keyboard('long')
  expect(state()).toMatchObject({ text: 'a long' })
})

test('a number field on the canvas shows the typed text until it loses the focus', async () => {
  const { click, drawn, state } = await showInput({ kind: InputKind.Number, value: 20, min: 18 })
  await click(9, 20)
  await userEvent.keyboard('{Control>}a{/Control}4')
  expect(state()).toMatchObject({ typed: '4', value: 18, selectionStart: 1 })
  await userEvent.keyboard('2e,-6.x')
  expect(state()).toMatchObject({ typed: '42.6', value: 43 })
  await userEvent.tab()
  await drawn()
  expect(state()).toMatchObject({ typed: undefined, value: 43 })
})

test('a drag selects text in a field on the canvas, and a click clears the selection', async () => {
  const { area, click, node, rendering, state } = await showInput({
    kind: InputKind.TextArea,
    rows: 3,
    text: 'one\ntwo',
  })
  // This also works in a selected box, which would move if it was dragged elsewhere.
  rendering.selectNode(node)
  await click(9, 15)
  const { left, top } = area.getBoundingClientRect()
  const point = (type: string, x: number, y: number) =>
    area.dispatchEvent(
      new PointerEvent(type, { clientX: left + 100 + x, clientY: top + 100 + y, pointerId: 1, bubbles: true }),
    )
  area.setPointerCapture = () => {}
  point('pointerdown', 190, 35)
  point('pointermove', 9, 15)
  for (const type of ['pointerup', 'click']) point(type, 9, 15)
  await expect.poll(state).toMatchObject({ selectionStart: 0, selectionEnd: 7, selectionDirection: 'backward' })
  expect(node.display?.x).toEqual(pixels(100))
  await click(9, 15)
  await expect.poll(state).toMatchObject({ selectionStart: 0, selectionEnd: 0 })
})

test.each([
  { kind: InputKind.TextInput, y: 20 },
  { kind: InputKind.TextArea, rows: 2, y: 20 },
])('a long text in input $kind stays in place when it is clicked', async ({ y, ...input }) => {
  const { click, state } = await showInput({ ...input, text: 'word '.repeat(40) })
  await click(100, y)
  await userEvent.keyboard('{Control>}{End}{/Control}')
  await expect.poll(state).toMatchObject({ selectionStart: 200 })
  await click(100, y)
  const { selectionStart } = state() as TextInputState
  expect(selectionStart).toBeGreaterThan(150)
  await click(100, y)
  expect(state()).toMatchObject({ selectionStart, selectionEnd: selectionStart })
})

test('keys in a text area move the caret by the lines on the canvas', async () => {
  const { click, state } = await showInput({ kind: InputKind.TextArea, rows: 3, text: 'x'.repeat(60) })
  await click(9, 35)
  const { selectionStart: start } = state() as TextAreaInputState
  expect(start).toBeGreaterThan(0)
  await userEvent.keyboard('{Shift>}{ArrowUp}{/Shift}')
  expect(state()).toMatchObject({ selectionStart: 0, selectionEnd: start, selectionDirection: 'backward' })
  await userEvent.keyboard('{ArrowLeft}{End}')
  expect(state()).toMatchObject({ selectionStart: start, selectionEnd: start })
})

test('a toggle on the canvas reacts to clicks and to Space', async () => {
  const { click, selected, state } = await showInput({ kind: InputKind.Toggle, value: false })
  await click(20, 12)
  expect(state()).toMatchObject({ value: true })
  await userEvent.tab()
  await userEvent.keyboard(' ')
  expect(state()).toMatchObject({ value: false, isFocused: true })
  expect(selected.value.size).toBe(0)
})

test('inputs react to clicks with the Interact tool, but not to boxes dropped on them', async () => {
  const { area, click, rendering, state } = await showInput({ kind: InputKind.Toggle, value: false })
  rendering.useToolMode(ToolMode.Interact)
  await click(20, 12)
  expect([state(), rendering.cursor.value]).toMatchObject([{ value: true }, 'pointer'])
  const { left, top } = area.getBoundingClientRect()
  const point = (type: string, x: number, y: number) =>
    area.dispatchEvent(new PointerEvent(type, { clientX: left + x, clientY: top + y, pointerId: 1, bubbles: true }))
  point('pointerdown', 200, 180)
  for (const type of ['pointermove', 'pointerup', 'click']) point(type, 120, 112)
  expect(state()).toMatchObject({ value: true })
})

test('options of a select on the canvas can be chosen by pointer and by keyboard', async () => {
  const options = ['one', { label: 'More', options: ['two', 'three'] }]
  const { click, drawn, state } = await showInput({
    kind: InputKind.Select,
    open: false,
    options,
    value: '',
    targetedOption: null,
  })
  await click(20, 20)
  expect(state()).toMatchObject({ open: true, targetedOption: 'one' })
  await userEvent.keyboard('{ArrowUp}')
  expect(state()).toMatchObject({ targetedOption: 'three' })
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  expect(state()).toMatchObject({ open: false, value: 'two' })

  await userEvent.keyboard(' ')
  expect(state()).toMatchObject({ open: true, targetedOption: 'two' })
  await userEvent.keyboard('{Escape}')
  expect(state()).toMatchObject({ open: false, value: 'two' })
  await click(20, 20)
  await drawn()
  await click(20, 50)
  expect(state()).toMatchObject({ open: false, value: 'one' })
})

test('an open list covers the handles of a selected box', async () => {
  const open = { kind: InputKind.Select, open: true, value: '', targetedOption: 'one' }
  const { area, drawn, node, rendering } = await showInput({ ...open, options: ['one', 'two', 'three', 'four'] })
  rendering.selectNode(node)
  await userEvent.hover(area, { position: { x: 200, y: 200 } })
  await drawn()
  expect(rendering.cursor.value).toBe('pointer')
  const context = area.querySelector<HTMLCanvasElement>('.manipulation-canvas')!.getContext('2d')!
  const isPainted = (y: number) => context.getImageData(200 * devicePixelRatio, y * devicePixelRatio, 1, 1).data[3]! > 0
  await expect.poll(() => [isPainted(100), isPainted(200)]).toEqual([true, false])
})

test('options with the same text are distinguished', async () => {
  const groups = ['Fruit', 'Nuts'].map(label => ({ label, options: [label, 'Other', ''] }))
  const { state } = await showInput({
    kind: InputKind.Select,
    open: false,
    options: groups,
    value: '',
  })
  await userEvent.tab()
  await userEvent.keyboard(' {ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}')
  expect(state()).toMatchObject({ targetedOption: 'Other', targetedIndex: 4 })
  await userEvent.keyboard('{Enter} ')
  expect(state()).toMatchObject({ open: true, value: 'Other', targetedIndex: 4 })
  await expect
    .element(page.getByRole('option', { selected: true, includeHidden: true }))
    .toHaveAttribute('id', expect.stringMatching(/-4$/))
})

test.each([
  { kind: InputKind.Number, value: 3 },
  { kind: InputKind.Select, open: true, options: ['one'], value: 'one', targetedOption: 'one', placeholder: '' },
  { kind: InputKind.TextArea, text: '', placeholder: '' },
  { kind: InputKind.TextInput, text: '', placeholder: '' },
  { kind: InputKind.Toggle, value: true },
])('input $kind has no accessibility violations', async input => {
  const { area } = await showInput(input)
  const { violations } = await axe.run(area)
  expect(violations.map(({ id, nodes }) => [id, nodes.map(({ html }) => html)])).toEqual([])
})
