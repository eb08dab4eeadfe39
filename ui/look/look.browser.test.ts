import '#ui/styles/index.css'
import { h } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import * as P from '#protocol'
import { mount } from '#ui/testing.ts'
import { provideRenderingContext, type Rendering } from './editor/context.ts'
import type { SceneNode } from './scene/sceneNode.ts'
import TorvelSurface from './TorvelSurface.vue'
import type { InputState } from './values/inputState.ts'
import { CoordinateSpace } from './values/coordinates.ts'
import { defaultSolidColor } from './values/defaults.ts'
import { InputKind, ToolMode } from './values/kinds.ts'
import { transform } from './values/matrix.ts'
import { percentage, pixels } from './values/units.ts'

let rendering: Rendering
const box = (x: number, y: number, width = 100, height = 100, children: P.Look.Element[] = []) =>
  P.Look.Element.Display(
    new P.Look.Display({
      ...{ x: pixels(x), y: pixels(y), width: pixels(width), height: pixels(height) },
      elements: new P.Look.Elements(children),
    }),
  )
async function show(...elements: P.Look.Element[]) {
  const rootDisplay = new P.Look.Display({
    width: percentage(100),
    height: percentage(100),
    elements: new P.Look.Elements(elements),
  })
  const Look = {
    setup() {
      rendering = provideRenderingContext({ rootDisplay })
      return () => h('div', { style: 'height: 500px' }, h(TorvelSurface, { editable: true }))
    },
  }
  const { find } = await mount(Look)
  await drawn()
  return find('.torvel-renderer')!
}
const drawn = () => vi.waitFor(() => expect(rendering.needsRender.value).toBe(false))
const childrenOf = (node: SceneNode) => node.getChildNodes(rendering.sceneGraph)
const boxes = () => childrenOf(rendering.rootNode.value!)
beforeEach(() => page.viewport(1000, 600))

const FIELD = { isFocused: false, placeholder: 'Name', readonly: false, selectionStart: null, selectionEnd: null }
async function showInput(input: Partial<InputState> & { kind: InputKind }) {
  const area = await show(box(100, 100, 200, 100))
  const [node] = boxes()
  rendering.change(node!, () => (node!.inputState = { ...FIELD, selectionDirection: null, ...input } as InputState))
  await drawn()
  const click = (x: number, y: number) => userEvent.click(area, { position: { x: 100 + x, y: 100 + y } })
  return { click, state: () => node!.inputState }
}

test('a text field on the canvas is typed into where it was clicked', async () => {
  const { click, state } = await showInput({ kind: InputKind.TextInput, text: 'wide' })
  await click(9, 20)
  await userEvent.keyboard('a ')
  expect(state()).toMatchObject({ text: 'a wide', isFocused: true, selectionStart: 2 })
  await userEvent.keyboard('{Shift>}{End}{/Shift}')
  await expect.poll(state).toMatchObject({ selectionStart: 2, selectionEnd: 6 })
  expect([...rendering.selectedNodeIds.value]).toEqual([])
})

test('a toggle on the canvas answers to the pointer and to Space', async () => {
  const { click, state } = await showInput({ kind: InputKind.Toggle, value: false })
  await click(20, 12)
  expect(state()).toMatchObject({ value: true })
  await userEvent.tab()
  await userEvent.keyboard(' ')
  expect(state()).toMatchObject({ value: false, isFocused: true })
  expect([...rendering.selectedNodeIds.value]).toEqual([])
})

test('a select on the canvas is chosen from by pointer and by keyboard', async () => {
  const options = ['one', { label: 'More', options: ['two', 'three'] }]
  const { click, state } = await showInput({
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

test('a click selects a box alone, a second one unselects it', async () => {
  const area = await show(box(50, 50, 200, 200, [box(20, 20)]), box(300, 50))
  const [first, second] = boxes()
  const click = (x: number, y: number) => userEvent.click(area, { position: { x, y } })
  const selected = () => rendering.selectedNodes.value
  await click(100, 100)
  expect(selected()).toEqual(childrenOf(first!))
  await click(350, 100)
  expect(selected()).toEqual([second])
  await click(350, 100)
  expect(selected()).toEqual([])
  rendering.useToolMode(ToolMode.Move)
  await click(350, 100)
  expect([selected(), rendering.hoveredNodeId.value]).toEqual([[], null])
})

test.each([
  ['plain', () => {}],
  ['turned', (parent: SceneNode) => parent.setRotation(90)],
  ['padded', (parent: SceneNode) => setPadding(parent, 30)],
  ['scrolled', (parent: SceneNode) => parent.scrollTo(0, 150)],
])('a new box stands under the pointer in a %s parent, at any zoom', async (_, prepare) => {
  const area = await show(box(100, 50, 400, 400, [box(0, 500)]))
  const [parent] = boxes()
  rendering.snappingGrid.value.usingGrid = false
  rendering.change(parent!, () => prepare(parent!))
  rendering.camera.value.setZoom(1.25)
  rendering.camera.value.applyCoordinateDeltaToPosition({ deltaX: -20, deltaY: 10 })
  await drawn()
  const { left, top } = area.getBoundingClientRect()
  const pointer = { coordinateSpace: CoordinateSpace.Viewport, x: left + 300, y: top + 230 }
  const added = rendering.getNode(rendering.addNode(parent!.nodeId, pointer), true)
  await drawn()
  const middle = transform(added.worldMatrix, { x: 50, y: 50 })
  expect(middle.x / devicePixelRatio).toBeCloseTo(300, -0.5)
  expect(middle.y / devicePixelRatio).toBeCloseTo(230, -0.5)
})
function setPadding(node: SceneNode, padding: number) {
  const side = new P.Look.BorderStyle({ padding: pixels(padding) })
  node.display!.border = new P.Look.Border({ left: side, top: side, right: side, bottom: side })
}

test('a deleted box takes its children and their selection with it, and the root stays', async () => {
  await show(box(50, 50, 200, 200, [box(20, 20)]), box(300, 50))
  const [first, second] = boxes()
  rendering.selectNode(childrenOf(first!)[0]!)
  rendering.deleteNode(first!.nodeId)
  expect([rendering.selectedNodeIds.value.size, rendering.sceneGraph.nodeMap.size, boxes()]).toEqual([0, 2, [second]])
  expect(rendering.rootDisplay.elements!.values).toEqual([second!.element])
  expect(() => rendering.deleteNode(rendering.sceneGraph.root!)).toThrow('Node has no parent.')
})

test('nothing is drawn while nothing happens, and only the place that changed after an edit', async () => {
  await show(box(50, 50), box(300, 50))
  const pause = () => new Promise(resolve => setTimeout(resolve, 100))
  await pause()
  const frames = vi.spyOn(window, 'requestAnimationFrame')
  const clear = vi.spyOn(CanvasRenderingContext2D.prototype, 'clearRect')
  for (const spy of [frames, clear]) spy.mockClear()
  await pause()
  expect([frames.mock.calls.length, clear.mock.calls.length]).toEqual([0, 0])
  rendering.change(boxes()[1]!, () => boxes()[1]!.setX(pixels(320)))
  await drawn()
  const context = rendering.canvas.value!.getContext('2d')
  const [[, , width] = []] = clear.mock.calls.filter((_, index) => clear.mock.contexts[index] === context)
  expect(width! / devicePixelRatio).toBeLessThan(130)
})

test('a canvas that was hidden shows the look again', async () => {
  const area = await show(box(50, 50))
  const [first] = boxes()
  rendering.change(first!, () => (first!.display!.background = P.Look.Background.Solid(defaultSolidColor())))
  const shade = () => {
    const at = 100 * devicePixelRatio
    return rendering.canvas.value!.getContext('2d')!.getImageData(at, at, 1, 1).data[0]
  }
  await expect.poll(shade).toBe(128)
  area.parentElement!.style.display = 'none'
  await expect.poll(() => rendering.canvas.value!.width).toBe(0)
  area.parentElement!.style.display = ''
  await expect.poll(shade).toBe(128)
})

test('a box that runs over is scrolled by its thumb and by the wheel, which zooms elsewhere', async () => {
  const area = await show(box(100, 100, 200, 200, [box(0, 0, 100, 600)]), box(400, 100))
  const [scrolled] = boxes()
  const { left, top } = area.getBoundingClientRect()
  const turnWheel = (x: number, y: number) =>
    area.dispatchEvent(new WheelEvent('wheel', { clientX: left + x, clientY: top + y, deltaY: 50, cancelable: true }))
  turnWheel(200, 200)
  expect([scrolled!.scrollY, rendering.camera.value.zoom]).toEqual([50, 1])
  turnWheel(450, 150)
  expect([scrolled!.scrollY, rendering.camera.value.zoom < 1]).toEqual([50, true])
  rendering.camera.value.reset()
  await drawn()

  const point = (type: string, y: number) =>
    area.dispatchEvent(
      new PointerEvent(type, { clientX: left + 294, clientY: top + y, pointerId: 1, bubbles: true, cancelable: true }),
    )
  scrolled!.scrollTo(0, 0)
  area.setPointerCapture = () => {}
  point('pointerdown', 130)
  point('pointermove', 150)
  // 400 are hidden, and the thumb of 66.7 has 133.3 to go.
  expect(scrolled!.scrollY).toBeCloseTo(60)
  point('pointermove', 900)
  expect(scrolled!.scrollY).toBe(400)
  point('pointerup', 900)
  point('pointermove', 130)
  point('click', 130)
  expect([scrolled!.scrollY, rendering.selectedNodeIds.value.size]).toEqual([400, 0])
})
