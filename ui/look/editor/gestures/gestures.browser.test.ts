import '#ui/styles/index.css'
import { nextTick } from 'vue'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import * as P from '#protocol'
import type { SceneNode } from '../../scene/sceneNode.ts'
import { box, showLook } from '../../testing.ts'
import { defaultSolidColor } from '../../values/defaults.ts'
import { ToolMode } from '../../values/kinds.ts'
import { type Point, transform } from '../../values/matrix.ts'
import { percentage, pixels } from '../../values/units.ts'

beforeEach(() => page.viewport(1000, 600))

async function showWithPointer(...elements: P.Look.Element[]) {
  const look = await showLook(...elements)
  const { area, drawn, rendering } = look
  area.setPointerCapture = () => {}
  rendering.snappingGrid.value.usingGrid = false
  const { left, top } = area.getBoundingClientRect()
  function send(type: string, { x, y }: Point, buttons = 1, pointerType = 'mouse') {
    const at = { clientX: left + x, clientY: top + y, buttons, pointerType }
    area.dispatchEvent(new PointerEvent(type, { ...at, pointerId: 1, bubbles: true, cancelable: true }))
  }
  /** Drags without hovering first, and releases the pointer before the frame of the move. */
  async function drag(from: Point, to: Point, pointerType?: string) {
    send('pointerdown', from, 1, pointerType)
    if (from !== to) send('pointermove', to, 1, pointerType)
    send('pointerup', to, 0, pointerType)
    send('click', to, 0, pointerType)
    await drawn()
  }
  return { ...look, send, drag }
}
/** Returns where a point of a box is on the canvas. The point is given as shares of the box's width and height. */
function seen(node: SceneNode, x: number, y: number): Point {
  const point = transform(node.worldMatrix, { x: x * node.lastWidth, y: y * node.lastHeight })
  return { x: point.x / devicePixelRatio, y: point.y / devicePixelRatio }
}
const plus = (point: Point, x: number, y: number) => ({ x: point.x + x, y: point.y + y })
const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

function setPadding(node: SceneNode) {
  const side = new P.Look.BorderStyle({ padding: pixels(30) })
  node.display!.border = new P.Look.Border({ left: side, top: side, right: side, bottom: side })
}
const PARENTS: Record<string, (parent: SceneNode) => void> = {
  plain: () => {},
  turned: parent => parent.setRotation(70),
  padded: setPadding,
  scrolled: parent => parent.scrollTo(0, 60),
}

test.each(Object.entries(PARENTS))('a box follows the pointer in a %s parent, at any zoom', async (_, prepare) => {
  const { boxes, drag, drawn, rendering } = await showWithPointer(
    box(200, 50, 400, 400, [box(150, 150), box(0, 0, 10, 700)]),
  )
  const [parent] = boxes()
  const [node] = parent!.getChildNodes(rendering.sceneGraph)
  rendering.change(parent!, () => prepare(parent!))
  rendering.change(node!, () => node!.setRotation(25))
  rendering.camera.value.setZoom(1.5)
  rendering.selectNode(node!)
  await drawn()

  const grabbed = seen(node!, 0.4, 0.6)
  await drag(grabbed, plus(grabbed, 30, -20))
  expect(distance(seen(node!, 0.4, 0.6), plus(grabbed, 30, -20))).toBeLessThan(1.5)

  const [corner, opposite] = [seen(node!, 1, 1), seen(node!, 0, 0)]
  await drag(corner, plus(corner, 12, 17))
  expect(distance(seen(node!, 1, 1), plus(corner, 12, 17))).toBeLessThan(2)
  expect(distance(seen(node!, 0, 0), opposite)).toBeLessThan(1.5)
  expect(rendering.selectedNodes.value).toEqual([node])
})

test('a box sized in percent of a wide parent never shrinks to 0 %', async () => {
  const { boxes, drag, drawn, rendering } = await showWithPointer(box(0, 0, 5000, 200, [box(100, 50)]))
  const [node] = boxes()[0]!.getChildNodes(rendering.sceneGraph)
  rendering.change(node!, () => node!.setWidth(percentage(4)))
  rendering.selectNode(node!)
  await drawn()
  await drag(seen(node!, 1, 0.5), { x: 102, y: 100 })
  expect([node!.display!.width, node!.lastWidth]).toEqual([percentage(1), 50])
})

test('a box in a grid follows its resize handle, whatever its margins and its own position', async () => {
  const { boxes, drag, drawn, rendering } = await showWithPointer(box(50, 50, 400, 300, [box(390, 280)]))
  const [grid] = boxes()
  const [node] = grid!.getChildNodes(rendering.sceneGraph)
  const auto = new P.Look.GridDimensionList([P.Look.GridDimension.Auto()])
  const side = new P.Look.BorderStyle({ margin: pixels(10) })
  rendering.change(grid!, () => {
    grid!.display!.displayKind = P.Look.DisplayKind.Grid(new P.Look.Grid({ columns: auto, rows: auto }))
    node!.display!.border = new P.Look.Border({ left: side, top: side, right: side, bottom: side })
  })
  rendering.selectNode(node!)
  await drawn()
  const corner = seen(node!, 1, 1)
  await drag(corner, plus(corner, 12, 17))
  expect(seen(node!, 1, 1)).toEqual(plus(corner, 12, 17))

  // It grows until it fills the grid, including its margins.
  await drag(seen(node!, 1, 1), plus(corner, 900, 900))
  expect([node!.lastWidth, node!.lastHeight]).toEqual([380, 280])
  expect([grid!.hasHorizontalScroll, grid!.hasVerticalScroll]).toEqual([false, false])
})

test('a press without movement is a click, and touch input works without hovering', async () => {
  const { boxes, drag, rendering } = await showWithPointer(box(100, 100), box(400, 100))
  const [node] = boxes()
  const middle = { x: 150, y: 150 }
  const place = () => node!.getOffset({ width: 0, height: 0 })
  await drag(middle, middle, 'touch')
  expect(rendering.selectedNodes.value).toEqual([node])
  await drag(middle, { x: 170, y: 150 }, 'touch')
  expect([place(), rendering.selectedNodes.value]).toEqual([{ x: 120, y: 100 }, [node]])
  // Beside the handle
  await drag({ x: 230, y: 208 }, { x: 250, y: 208 }, 'touch')
  expect([place(), node!.lastWidth]).toEqual([{ x: 120, y: 100 }, 120])
  await new Promise(resolve => setTimeout(resolve, 120))
  await drag({ x: 300, y: 300 }, { x: 450, y: 150 })
  expect(rendering.selectedNodes.value).toEqual([node])
  await drag(middle, middle, 'touch')
  expect(rendering.selectedNodes.value).toEqual([])
})

test('a click on a handle keeps the selection', async () => {
  const { boxes, drag, drawn, rendering } = await showWithPointer(box(100, 200))
  const [node] = boxes()
  rendering.selectNode(node!)
  await drawn()
  const corner = seen(node!, 1, 1)
  for (const handle of [corner, plus(corner, 4, 4), plus(seen(node!, 0.5, 0), 0, -23)]) {
    await drag(handle, handle)
    expect(rendering.selectedNodes.value).toEqual([node])
  }
})

test('a new tool updates the cursor of a resting pointer, and ignores the click of a press before it', async () => {
  const { boxes, drag, drawn, rendering, send } = await showWithPointer(box(100, 100))
  rendering.selectNode(boxes()[0]!)
  await drawn()
  const corner = { x: 200, y: 200 }
  send('pointermove', corner, 0)
  const cursors: string[] = []
  for (const tool of [ToolMode.Select, ToolMode.Move, ToolMode.Select, ToolMode.Draw, ToolMode.Select]) {
    rendering.useToolMode(tool)
    await nextTick()
    cursors.push(rendering.cursor.value)
  }
  expect(cursors).toEqual(['nwse-resize', 'initial', 'nwse-resize', 'initial', 'nwse-resize'])

  const middle = { x: 150, y: 150 }
  send('pointerdown', middle)
  rendering.useToolMode(ToolMode.Create)
  for (const type of ['pointerup', 'click']) send(type, middle, 0)
  expect(rendering.sceneGraph.nodeMap.size).toBe(2)
  await drag(middle, middle)
  expect(rendering.sceneGraph.nodeMap.size).toBe(3)
})

test('a drawn shape stays where it was drawn', async () => {
  const { boxes, drag, drawn, rendering } = await showWithPointer()
  const root = rendering.rootNode.value!
  rendering.change(root, () => {
    setPadding(root)
    root.setRotation(10)
  })
  rendering.camera.value.setZoom(1.25)
  rendering.useToolMode(ToolMode.Draw)
  await drawn()
  const corners = [
    { x: 400, y: 200 },
    { x: 600, y: 220 },
    { x: 500, y: 400 },
  ]
  for (const corner of [...corners, corners[0]!]) await drag(corner, corner)
  const [shape] = boxes()
  const context = rendering.canvas.value!.getContext('2d')!
  const isInside = ({ x, y }: Point) => {
    context.setTransform(...shape!.worldMatrix)
    return context.isPointInPath(shape!.path, x * devicePixelRatio, y * devicePixelRatio)
  }
  const middle = { x: 500, y: 273 }
  // Test a point slightly inside and one slightly outside of each corner.
  for (const [share, expected] of [
    [0.95, true],
    [1.05, false],
  ] as const)
    for (const { x, y } of corners)
      expect(isInside({ x: middle.x + (x - middle.x) * share, y: middle.y + (y - middle.y) * share })).toBe(expected)
})

test('closing a straight line creates no invisible box', async () => {
  const { boxes, drag, drawn, rendering } = await showWithPointer()
  rendering.useToolMode(ToolMode.Draw)
  await drawn()
  const [start, end] = [
    { x: 300, y: 200 },
    { x: 500, y: 300 },
  ]
  for (const point of [start, end, start]) await drag(point, point)
  expect([boxes(), rendering.drawPath.pointEntries]).toEqual([[], []])

  // A shape outside of the look is reduced to a line at its edge.
  const [top, middle, bottom] = [100, 200, 300].map(y => ({ x: 3000 + y, y }))
  for (const point of [top!, middle!, bottom!, top!]) await drag(point, point)
  expect([boxes(), rendering.drawPath.pointEntries]).toEqual([[], []])
})

test('a line can be bent up to the edge of the look', async () => {
  const { boxes, drag, drawn, rendering } = await showWithPointer()
  rendering.useToolMode(ToolMode.Draw)
  await drawn()
  // The look is 500 pixels high. The control points are at 560 and at 800.
  for (const y of [280, 400]) {
    const start = { x: 300, y }
    await drag(start, start)
    await drag({ x: 500, y }, { x: 500, y: 0 })
    await drag(start, start)
  }
  expect(boxes().map(({ lastHeight }) => lastHeight)).toEqual([124, 100])
  expect(rendering.rootNode.value!.hasVerticalScroll).toBe(false)
})

test('a shape that is drawn beyond the look ends at its edges', async () => {
  const { boxes, drag, drawn, rendering } = await showWithPointer()
  rendering.camera.value.setZoom(2)
  rendering.useToolMode(ToolMode.Draw)
  await drawn()
  const corners = [
    { x: 301, y: 201 },
    { x: 3000, y: 201 },
    { x: -3000, y: 3000 },
  ]
  for (const corner of [...corners, corners[0]!]) await drag(corner, corner)
  const [shape] = boxes()
  const root = rendering.rootNode.value!
  expect([shape!.lastOffset, shape!.lastWidth, shape!.lastHeight]).toEqual([{ x: 0, y: 226 }, root.lastWidth, 274])
  expect([root.hasHorizontalScroll, root.hasVerticalScroll]).toEqual([false, false])
})

test('a copy of a rotated box follows the pointer during a drag, and dropping it changes nothing', async () => {
  const { area, boxes, drawn, rendering, send } = await showWithPointer(box(100, 100, 200, 20), box(500, 100))
  const [node] = boxes()
  rendering.change(node!, () => {
    node!.setRotation(90)
    node!.display!.background = P.Look.Background.Solid(defaultSolidColor())
  })
  rendering.useToolMode(ToolMode.Interact)
  await drawn()
  const before = { ...node!.display }
  const context = area.querySelector<HTMLCanvasElement>('.interact-canvas')!.getContext('2d')!
  const isPainted = (x: number, y: number) =>
    context.getImageData(x * devicePixelRatio, y * devicePixelRatio, 1, 1).data[3]! > 0
  send('pointerdown', { x: 200, y: 110 })
  send('pointermove', { x: 550, y: 150 })
  await drawn()
  await expect.poll(() => isPainted(550, 60)).toBe(true)
  expect([isPainted(550, 240), isPainted(520, 190), isPainted(470, 150), isPainted(200, 110)]).toEqual([
    true,
    true,
    false,
    false,
  ])
  send('pointerup', { x: 550, y: 150 }, 0)
  await expect.poll(() => isPainted(550, 60)).toBe(false)
  expect({ ...node!.display }).toEqual(before)
})
