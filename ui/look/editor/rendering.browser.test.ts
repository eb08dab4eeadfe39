import '#ui/styles/index.css'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { watch } from 'vue'
import * as P from '#protocol'
import { AccountProfile } from '#client/model/account/profile.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { requesterOf } from '#client/testing.ts'
import type { SceneNode } from '../scene/sceneNode.ts'
import { box, showLook } from '../testing.ts'
import { CoordinateSpace } from '../values/coordinates.ts'
import { ToolMode } from '../values/kinds.ts'
import { transform } from '../values/matrix.ts'
import { pixels } from '../values/units.ts'

beforeEach(() => page.viewport(1000, 600))

test('a click selects only the clicked box, and a second click unselects it', async () => {
  const { area, boxes, rendering } = await showLook(box(50, 50, 200, 200, [box(20, 20)]), box(300, 50))
  const [first, second] = boxes()
  const click = (x: number, y: number) => userEvent.click(area, { position: { x, y } })
  const selected = () => rendering.selectedNodes.value
  await click(100, 100)
  expect(selected()).toEqual(first!.getChildNodes(rendering.sceneGraph))
  await click(350, 100)
  expect(selected()).toEqual([second])
  // Assistive technology sends a click without a press.
  const { left, top } = area.getBoundingClientRect()
  area.dispatchEvent(new MouseEvent('click', { clientX: left + 350, clientY: top + 100, bubbles: true }))
  expect(selected()).toEqual([])
  rendering.useToolMode(ToolMode.Move)
  await click(350, 100)
  expect([selected(), rendering.hoveredNodeId.value]).toEqual([[], null])
})

test('a double click keeps its box selected', async () => {
  const { area, boxes, rendering } = await showLook(box(50, 50, 200, 200))
  for (const time of ['first', 'second']) {
    await userEvent.dblClick(area, { position: { x: 150, y: 150 } })
    expect(rendering.selectedNodes.value, time).toEqual(boxes())
  }
})

test.each([
  ['plain', () => {}],
  ['rotated', (parent: SceneNode) => parent.setRotation(90)],
  ['padded', (parent: SceneNode) => setPadding(parent, 30)],
  ['scrolled', (parent: SceneNode) => parent.scrollTo(0, 150)],
])('a new box is added under the pointer in a %s parent, at any zoom', async (_, prepare) => {
  const { area, boxes, drawn, rendering } = await showLook(box(100, 50, 400, 400, [box(0, 500)]))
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

test('a double click creates a single box', async () => {
  const { area, boxes, rendering } = await showLook()
  rendering.useToolMode(ToolMode.Create)
  await userEvent.dblClick(area, { position: { x: 300, y: 200 } })
  expect([boxes().length, boxes()[0]!.children]).toEqual([1, []])
})

test("deleting a box also deletes and unselects its children, and the root can't be deleted", async () => {
  const { boxes, rendering } = await showLook(box(50, 50, 200, 200, [box(20, 20)]), box(300, 50))
  const [first, second] = boxes()
  rendering.selectNode(first!.getChildNodes(rendering.sceneGraph)[0]!)
  rendering.deleteNode(first!.nodeId)
  expect([rendering.selectedNodeIds.value.size, rendering.sceneGraph.nodeMap.size, boxes()]).toEqual([0, 2, [second]])
  expect(rendering.rootDisplay.elements!.values).toEqual([second!.element])
  expect(() => rendering.deleteNode(rendering.sceneGraph.root!)).toThrow('Node has no parent.')
})

test('nothing is drawn while nothing changes, and only the changed area after an edit', async () => {
  const { boxes, drawn, rendering } = await showLook(box(50, 50), box(300, 50))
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

test('the look is drawn again after its canvas was hidden or has lost its context', async () => {
  const { area, boxes, rendering } = await showLook(box(50, 50))
  const [first] = boxes()
  const paintIn = (level: number) =>
    rendering.change(first!, () => {
      const [red, green, blue] = [new P.Look.Red(level), new P.Look.Green(level), new P.Look.Blue(level)]
      const color = new P.Look.Color(red, green, blue, new P.Look.Opacity(100))
      first!.display!.background = P.Look.Background.Solid(color)
    })
  const canvas = rendering.canvas.value!
  const shade = () => {
    const at = 100 * devicePixelRatio
    return canvas.width ? canvas.getContext('2d')!.getImageData(at, at, 1, 1).data[0] : null
  }
  paintIn(128)
  await expect.poll(shade).toBe(128)
  area.parentElement!.style.display = 'none'
  await expect.poll(shade).toBe(null)
  area.parentElement!.style.display = ''
  await expect.poll(shade).toBe(128)

  canvas.dispatchEvent(new Event('contextlost'))
  paintIn(64)
  await new Promise(requestAnimationFrame)
  expect(shade()).toBe(128)
  canvas.dispatchEvent(new Event('contextrestored'))
  await expect.poll(shade).toBe(64)
})

test('the scrollbar and the wheel scroll an overflowing box, and the wheel zooms elsewhere', async () => {
  const { area, boxes, drawn, rendering } = await showLook(
    box(100, 100, 200, 200, [box(0, 0, 100, 600)]),
    box(400, 100),
  )
  const [scrolled] = boxes()
  const { left, top } = area.getBoundingClientRect()
  const turnWheel = (x: number, y: number) =>
    area.dispatchEvent(new WheelEvent('wheel', { clientX: left + x, clientY: top + y, deltaY: 50, cancelable: true }))
  turnWheel(200, 200)
  expect([scrolled!.scrollY, rendering.camera.value.zoom]).toEqual([50, 1])
  scrolled!.scrollTo(0, 400)
  turnWheel(200, 200)
  expect([scrolled!.scrollY, rendering.camera.value.zoom]).toEqual([400, 1])
  turnWheel(450, 150)
  expect([scrolled!.scrollY, rendering.camera.value.zoom < 1]).toEqual([400, true])
  // A look that overflows only horizontally can't be scrolled down.
  rendering.change(boxes()[1]!, () => boxes()[1]!.setX(pixels(2000)))
  rendering.camera.value.reset()
  await drawn()
  turnWheel(450, 150)
  expect([rendering.rootNode.value!.hasHorizontalScroll, rendering.camera.value.zoom < 1]).toEqual([true, true])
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
  // 400 pixels are hidden, and the thumb of 66.7 pixels can move by 133.3 pixels.
  expect(scrolled!.scrollY).toBeCloseTo(60)
  point('pointermove', 900)
  expect(scrolled!.scrollY).toBe(400)
  point('pointerup', 900)
  point('pointermove', 130)
  point('click', 130)
  expect([scrolled!.scrollY, rendering.selectedNodeIds.value.size]).toEqual([400, 0])

  // The shortest thumb of 20 pixels can move by 180 pixels, for 9,800 hidden pixels.
  const [content] = scrolled!.getChildNodes(rendering.sceneGraph)
  rendering.change(content!, () => content!.setHeight(pixels(10_000)))
  await drawn()
  scrolled!.scrollTo(0, 0)
  point('pointerdown', 110)
  point('pointermove', 200)
  expect(scrolled!.scrollY).toBeCloseTo(4900)
})

test.each([
  ['white', 255],
  ['black', 0],
])('marks have the color of the active profile, and %s ones are visible on the same color', async (_, level) => {
  const { area, boxes, rendering } = await showLook(box(50, 50))
  const coverColor = new P.Rgb.Color(new P.Rgb.Red(level), new P.Rgb.Green(level), new P.Rgb.Blue(level))
  useAuthStore().requester = requesterOf(1)
  useAccountStore().profiles.set(1, new AccountProfile(1, new P.Account.Profile({ coverColor })))
  rendering.selectNode(boxes()[0]!)
  const context = area.querySelector<HTMLCanvasElement>('.manipulation-canvas')!.getContext('2d')!
  const shadeAt = (x: number) => context.getImageData(x * devicePixelRatio, 70 * devicePixelRatio, 1, 1).data[0]
  await expect.poll(() => [shadeAt(50), shadeAt(47)]).toEqual([level, 255 - level])
})

test('the look is drawn correctly after the pixel ratio has changed without an event', async () => {
  const { boxes, drawn, rendering } = await showLook(box(50, 50))
  const ratio = devicePixelRatio
  vi.stubGlobal('devicePixelRatio', ratio * 2)
  onTestFinished(() => void vi.unstubAllGlobals())
  rendering.markNeedsRender()
  await drawn()
  const canvas = rendering.canvas.value!
  expect(canvas.width).toBe(canvas.offsetWidth * ratio * 2)
  expect(boxes()[0]!.worldMatrix.slice(4)).toEqual([100 * ratio, 100 * ratio])
})

test('an animated box is drawn until its animation has ended', async () => {
  const { boxes, rendering } = await showLook(box(50, 50))
  const [animated] = boxes()
  const widths: number[] = []
  const stop = watch(rendering.drawnFrames, () => widths.push(animated!.lastWidth), { flush: 'sync' })
  onTestFinished(stop)
  const config = { durationInMS: 300, width: { from: pixels(10), to: pixels(90) } }
  vi.spyOn(animated!, 'getAnimationConfig').mockReturnValueOnce(config)
  rendering.markNeedsRender()
  // Check only the first and the last step, since the number of steps between them varies.
  await vi.waitFor(() => expect([widths[0], widths.includes(90), widths.at(-1)]).toEqual([10, true, 100]))
  expect(rendering.animations.activeAnimations.size).toBe(0)
})
