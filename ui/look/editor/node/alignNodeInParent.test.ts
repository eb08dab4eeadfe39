import { expect, it } from 'vitest'
import * as P from '#protocol'
import { buildSceneGraph } from '../../scene/sceneGraph.ts'
import { NodeAlignment } from '../../values/kinds.ts'
import { percentage, pixels } from '../../values/units.ts'
import { alignNodeInParent } from './alignNodeInParent.ts'

/** A box of 40 × 30 in one of 300 × 200 with a padding of 50 all around. */
function scene(x: P.Look.Unit, width = 40) {
  const child = new P.Look.Display({ x, y: pixels(7) })
  const root = new P.Look.Display({ elements: new P.Look.Elements([P.Look.Element.Display(child)]) })
  const [node, parent] = [...buildSceneGraph(root).nodeMap.values()] as const
  Object.assign(node!, { lastWidth: width, lastHeight: 30 })
  Object.assign(parent!, { lastWidth: 300, lastHeight: 200, lastContentWidth: 200, lastContentHeight: 100 })
  return { child, align: (to: NodeAlignment) => alignNodeInParent(node!, parent!, to) }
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

it('keeps the kind of unit, and a box that is too wide at the beginning', () => {
  const inPercent = scene(percentage(10))
  inPercent.align(NodeAlignment.Right)
  expect(inPercent.child.x).toEqual(percentage(80))
  const tooWide = scene(pixels(10), 250)
  tooWide.align(NodeAlignment.HorizontalCenter)
  expect(tooWide.child.x).toEqual(pixels(0))
})
