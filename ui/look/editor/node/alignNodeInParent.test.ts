import { expect, it } from 'vitest'
import * as P from '#protocol'
import { buildSceneGraph } from '../../scene/sceneGraph.ts'
import { NodeAlignment } from '../../values/kinds.ts'
import { percentage, pixels } from '../../values/units.ts'
import { alignNodeInParent } from './alignNodeInParent.ts'

/** Creates a box of 40 × 30 in a parent of 300 × 200, which has a padding of 50 on all sides. */
function scene(x: P.Look.Unit, { width = 40, scrollY = 0, siblingEnd = 0 } = {}) {
  const child = new P.Look.Display({ x, y: pixels(7) })
  const elements = [child, new P.Look.Display()].map(P.Look.Element.Display)
  const graph = buildSceneGraph(new P.Look.Display({ elements: new P.Look.Elements(elements) }))
  const parent = graph.nodeMap.get(graph.root!)!
  const [node, sibling] = parent.getChildNodes(graph)
  Object.assign(node!, { lastWidth: width, lastHeight: 30 })
  sibling!.lastHeight = siblingEnd
  Object.assign(parent, { lastWidth: 300, lastHeight: 200, lastContentWidth: 200, lastContentHeight: 100, scrollY })
  return { child, align: (to: NodeAlignment) => alignNodeInParent(node!, parent, to, graph) }
}

it('moves a box along one axis, inside the padding of its parent', () => {
  const { Top, VerticalCenter, Bottom, Left, HorizontalCenter, Right } = NodeAlignment
  const places = [Top, VerticalCenter, Bottom, Left, HorizontalCenter, Right].map(to => {
    const { child, align } = scene(pixels(3))
    align(to)
    return [child.x, child.y].map(unit => unit?.value.value)
  })
  expect(places).toEqual([
    [3, 0],
    [3, 35],
    [3, 70],
    [0, 7],
    [80, 7],
    [160, 7],
  ])
})

it('keeps the unit, and aligns a box that is too wide to the start', () => {
  const inPercent = scene(percentage(10))
  inPercent.align(NodeAlignment.Right)
  expect(inPercent.child.x).toEqual(percentage(80))
  const tooWide = scene(pixels(10), { width: 250 })
  tooWide.align(NodeAlignment.HorizontalCenter)
  expect(tooWide.child.x).toEqual(pixels(0))
})

it('aligns to the visible part of a scrolled parent', () => {
  const { Top, VerticalCenter, Bottom } = NodeAlignment
  const placesAt = (siblingEnd: number) =>
    [Top, VerticalCenter, Bottom].map(to => {
      const { child, align } = scene(pixels(3), { scrollY: 400, siblingEnd })
      align(to)
      return child.y?.value.value
    })
  expect(placesAt(900)).toEqual([400, 435, 470])
  // Moving the box reduces the scrollable length, unless the box is aligned to the end.
  expect(placesAt(150)).toEqual([50, 85, 470])
})
