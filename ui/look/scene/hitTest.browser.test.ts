import { expect, test } from 'vitest'
import * as P from '#protocol'
import { createInputState } from '../values/inputState.ts'
import { InputKind } from '../values/kinds.ts'
import { percentage, pixels } from '../values/units.ts'
import { hitTest } from './hitTest.ts'
import { box, paddings, scene } from './testing.ts'

const context = document.createElement('canvas').getContext('2d')!
function hits(look: ReturnType<typeof scene>) {
  look.place([2, 0, 0, 2, 100, 0])
  return (x: number, y: number) => hitTest(look.graph, context, { x: x * 2 + 100, y: y * 2 })
}

test('finds the lower of two boxes, also outside their parent, by their outlines', () => {
  const round = new P.Look.CornerCurvature({ topLeft: percentage(50) })
  const look = scene(
    box(
      100,
      100,
      {},
      box(50, 50, { cornerCurvature: round }),
      box(50, 50, { x: pixels(25) }),
      box(9, 9, { x: pixels(200) }),
    ),
  )
  const hit = hits(look)
  const [root, first, second, outside] = [look.node(), look.node(0), look.node(1), look.node(2)]
  const cases = [
    [40, 25, first],
    [60, 25, second],
    [2, 2, root],
    [205, 5, outside],
  ] as const
  for (const [x, y, node] of cases) expect(hit(x, y)).toEqual({ node, input: null })
  expect(hit(150, 50)).toBeNull()
})

test('finds a shape where it is drawn, whatever the size of its box became', () => {
  const look = scene(box(300, 300, {}, box(1, 1)))
  look.node(0).setSVGPath('M0 0L100 0L0 100z')
  look.node(0).setWidth(pixels(200))
  const hit = hits(look)
  expect([hit(120, 20)?.node, hit(120, 80)?.node]).toEqual([look.node(0), look.node()])
})

test('finds scrollbars above the boxes within, and the parts of a select', () => {
  const look = scene(box(200, 100, {}, box(300, 400)))
  expect(hits(look)(195, 5)).toMatchObject({ node: look.node(), scrollbarHitTarget: { kind: 'vertical-thumb' } })

  const form = scene(box(200, 50, { border: paddings(5) }))
  const input = createInputState(InputKind.Select)
  form.node().inputState = {
    ...input,
    open: true,
    options: ['one', { label: 'group', options: ['two'] }],
  } as typeof input
  const hit = hits(form)
  const targets = [20, 55, 80, 110].map(y => hit(50, y)?.selectHitTarget)
  expect(targets).toEqual([{ kind: 'trigger' }, { kind: 'option', index: 0 }, undefined, { kind: 'option', index: 1 }])
})
