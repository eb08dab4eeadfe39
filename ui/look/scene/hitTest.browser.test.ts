import { expect, test } from 'vitest'
import * as P from '#protocol'
import { createInputState, type SelectInputState } from '../values/inputState.ts'
import { InputKind } from '../values/kinds.ts'
import { degrees, percentage, pixels } from '../values/units.ts'
import { hitTest } from './hitTest.ts'
import { box, paddings, scene } from './testing.ts'

const context = document.createElement('canvas').getContext('2d')!
function hits(look: ReturnType<typeof scene>) {
  look.layout([2, 0, 0, 2, 100, 0])
  return (x: number, y: number) => hitTest(look.graph, context, { x: x * 2 + 100, y: y * 2 })
}

test('finds the topmost box by its outline, and only in its visible part', () => {
  const round = new P.Look.CornerCurvature({ topLeft: percentage(50) })
  const cutOff = box(80, 20, { x: pixels(10), transform: new P.Look.Transform({ rotation: degrees(90) }) })
  const look = scene(
    box(
      200,
      100,
      {},
      box(50, 50, {}, cutOff),
      box(50, 50, { x: pixels(25), cornerCurvature: round }),
      box(90, 20, { x: pixels(150), y: pixels(60) }),
    ),
  )
  const hit = hits(look)
  const [root, lower, upper, right] = [look.node(), look.node(0), look.node(1), look.node(2)]
  const cases = [
    [10, 25, lower],
    [40, 25, upper],
    [26, 1, lower],
    [45, 10, upper],
    [50, 55, root],
    [190, 70, right],
  ] as const
  for (const [x, y, node] of cases) expect([x, y, hit(x, y)?.node]).toEqual([x, y, node])
  for (const [x, y] of [
    [205, 70],
    [50, -5],
  ] as const)
    expect(hit(x, y)).toBeNull()
})

test('finds a drawn shape after its box was resized', () => {
  const look = scene(box(300, 300, {}, box(1, 1)))
  look.node(0).setSVGPath('M0 0L100 0L0 100z')
  look.node(0).setWidth(pixels(200))
  const hit = hits(look)
  expect([hit(120, 20)?.node, hit(120, 80)?.node]).toEqual([look.node(0), look.node()])
})

test('finds scrollbars above child boxes, and the parts of a select', () => {
  const look = scene(box(200, 100, {}, box(300, 400)))
  expect(hits(look)(195, 5)).toMatchObject({ node: look.node(), scrollbarHitTarget: { kind: 'vertical-thumb' } })

  const form = scene(box(200, 50, { border: paddings(5) }))
  const input = createInputState(InputKind.Select)
  form.node().inputState = {
    ...input,
    open: true,
    options: ['one', { label: 'group', options: ['one'] }],
  } as typeof input
  const hit = hits(form)
  const targets = [20, 55, 80, 110, 140].map(y => hit(50, y)?.selectHitTarget)
  expect(targets).toEqual([
    { kind: 'trigger' },
    { kind: 'option', value: 'one' },
    { kind: 'label' },
    { kind: 'option', value: 'one', index: 1 },
    undefined,
  ])
})

test('finds an open list above other boxes and outside the parent that clips its field', () => {
  const look = scene(box(300, 300, {}, box(100, 40, {}, box(100, 40)), box(300, 300)))
  const select = look.node(0, 0)
  select.inputState = { ...(createInputState(InputKind.Select) as SelectInputState), open: true, options: ['one'] }
  const hit = hits(look)
  expect(hit(50, 20)?.node).toBe(look.node(1))
  expect(hit(50, 50)).toMatchObject({ node: select, selectHitTarget: { kind: 'option', value: 'one' } })
})
