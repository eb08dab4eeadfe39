import { expect, test } from 'vitest'
import * as P from '#protocol'
import { multiply, scaling, transform, translation } from '../values/matrix.ts'
import { percentage, pixels } from '../values/units.ts'
import type { SceneNode } from './sceneNode.ts'
import { box, paddings, scene } from './testing.ts'

const turned = (degrees: number) => new P.Look.Transform({ rotation: new P.Look.Degrees(degrees) })
const flex = (fields = {}) => P.Look.DisplayKind.Flex(new P.Look.Flex(fields))
const at = (node: SceneNode, x = 0, y = 0) => {
  const point = transform(node.worldMatrix, { x, y })
  return [Math.round(point.x * 1000) / 1000 || 0, Math.round(point.y * 1000) / 1000 || 0]
}
const size = ({ lastWidth, lastHeight }: SceneNode) => [lastWidth, lastHeight]
const content = (node: SceneNode) => [node.lastContentWidth, node.lastContentHeight]
const bars = (node: SceneNode) => [node.hasVerticalScroll, node.hasHorizontalScroll]

test('resolves percentages against the content box of the parent, and applies its scroll position', () => {
  const child = box(0, 400, { x: percentage(50), width: percentage(50) })
  const look = scene(box(332, 100, { border: paddings(10) }, child))
  look.layout()
  const root = look.node()
  // The scrollbar replaces the right padding.
  expect([content(root), bars(root), size(look.node(0))]).toEqual([
    [310, 80],
    [true, false],
    [155, 400],
  ])
  root.scrollTo(-5, 20)
  look.layout()
  expect([root.scrollX, root.scrollY, look.node(0).lastOffset]).toEqual([0, 20, { x: 165, y: -10 }])
  root.scrollBy(0, 5000)
  look.layout()
  expect([root.scrollY, at(look.node(0))]).toEqual([320, [165, -310]])
})

test('applies pan, zoom and pixel ratio to rotated boxes', () => {
  const inner = box(20, 20, { x: pixels(10) })
  const look = scene(box(400, 400, {}, box(100, 50, { x: pixels(100), y: pixels(100), transform: turned(90) }, inner)))
  look.layout()
  expect([at(look.node(0)), at(look.node(0, 0))]).toEqual([
    [175, 75],
    [175, 85],
  ])
  look.layout(multiply(translation(-100, 0), scaling(2)), { pixelRatio: 2 })
  expect([at(look.node(0)), at(look.node(0, 0))]).toEqual([
    [(175 * 2 - 100) * 2, 75 * 4],
    [(175 * 2 - 100) * 2, 85 * 4],
  ])
})

test('keeps a part of the root box visible, whatever its position and size', () => {
  const look = scene(box(300, 1, { x: pixels(5000), y: percentage(100) }))
  look.layout()
  expect([at(look.node()), size(look.node())]).toEqual([
    [976, 776],
    [300, 24],
  ])
})

test('applies margins only to boxes with a layout slot', () => {
  const side = new P.Look.BorderStyle({ margin: pixels(5) })
  const border = new P.Look.Border({ top: side, right: side, bottom: side, left: side })
  const look = scene(box(300, 50, { displayKind: flex() }, box(100, 10, { border })))
  look.layout()
  expect([size(look.node(0)), at(look.node(0))]).toEqual([
    [90, 40],
    [5, 5],
  ])
  look.node().display!.displayKind = P.Look.DisplayKind.Static()
  look.node().isDirty = true
  look.layout()
  expect([size(look.node(0)), at(look.node(0))]).toEqual([
    [100, 10],
    [0, 0],
  ])
})

test('updates a flex layout when a child is resized, removed or moved', () => {
  const look = scene(box(300, 50, { displayKind: flex() }, box(100, 10), box(50, 10), box(20, 10)))
  const lefts = () => {
    look.layout()
    return look
      .node()
      .getChildNodes(look.graph)
      .map(node => node.lastOffset.x)
  }
  expect(lefts()).toEqual([0, 100, 150])
  look.node(0).setWidth(pixels(70))
  look.node(0).isDirty = true
  expect(lefts()).toEqual([0, 70, 120])
  look.node().removeChild(look.node(1).nodeId)
  expect(lefts()).toEqual([0, 70])
  look.node().arrangeChildForward(look.node(0).nodeId, look.graph)
  expect(lefts()).toEqual([0, 20])
})

test.each([
  [
    'overflow at the bottom shows the vertical one',
    box(200, 100, { border: paddings(10) }, box(10, 120)),
    [true, false],
    [178, 80],
  ],
  ['one can make the other necessary', box(100, 100, {}, box(95, 120)), [true, true], [88, 88]],
  [
    'one replaces a wide padding',
    box(200, 200, { border: paddings(50) }, box(120, 0, { height: percentage(100) })),
    [false, true],
    [100, 138],
  ],
  [
    'one stays even if the other makes it unnecessary',
    box(200, 200, { border: paddings(50) }, box(145, 120)),
    [true, true],
    [138, 138],
  ],
  ['an exact fit shows none', box(100, 100, {}, box(0, 100, { width: percentage(100) })), [false, false], [100, 100]],
])('scrollbars: %s', (_, root, expectedBars, expectedContent) => {
  const look = scene(root)
  for (let frame = 0; frame < 3; frame++) {
    look.layout()
    expect([bars(look.node()), content(look.node())]).toEqual([expectedBars, expectedContent])
  }
  look.node(0).display!.width = look.node(0).display!.height = pixels(10)
  look.node(0).isDirty = true
  look.layout()
  expect(bars(look.node())).toEqual([false, false])
})

test('keeps the matrices of boxes that neither changed nor moved', () => {
  const look = scene(box(500, 500, {}, box(100, 100, {}, box(10, 10)), box(100, 100, {}, box(10, 10))))
  look.layout()
  const before = [look.node(1).worldMatrix, look.node(1, 0).worldMatrix]
  look.node(0).setX(pixels(50))
  look.node(0).isDirty = true
  look.layout()
  expect([at(look.node(0)), at(look.node(0, 0))]).toEqual([
    [50, 0],
    [50, 0],
  ])
  expect(look.node(1).worldMatrix).toBe(before[0])
  expect(look.node(1, 0).worldMatrix).toBe(before[1])
})
