import { expect, test } from 'vitest'
import * as P from '#protocol'
import { createInputState } from '../values/inputState.ts'
import { InputKind } from '../values/kinds.ts'
import { pixels } from '../values/units.ts'
import { copyTree } from './copyTree.ts'
import { SVGManipulator } from './svgManipulator.ts'
import { box, scene } from './testing.ts'

const { Element, Elements } = P.Look
const paragraph = (text: string) => Element.Block(new Elements([Element.Text(new P.TorvelRuntime.TorvelString(text))]))
const textOf = (...texts: string[]) =>
  Element.Display(new P.Look.Display({ elements: new Elements(texts.map(paragraph)) }))

test('creates a node for each box, after those of its descendants', () => {
  const display = box(1, 1, {}, box(2, 2, {}, box(3, 3)), box(4, 4))
  display.elements!.values.splice(1, 0, paragraph('between'))
  const { graph, node } = scene(display)
  expect([...graph.nodeMap.values()].map(({ display }) => display!.width!.value.value)).toEqual([3, 2, 4, 1])
  expect([node().display === display, node().parentNodeId, node(0, 0).parentNodeId]).toEqual([
    true,
    null,
    node(0).nodeId,
  ])
})

test.each([
  [-30.4, 330],
  [725, 5],
  [359.6, 0],
  [-0.2, 0],
])('stores a rotation by %f degrees as %i', (given, stored) => {
  const node = scene(box(1, 1, { transform: new P.Look.Transform({ opacity: new P.Look.Opacity(40) }) })).node()
  node.setRotation(given)
  expect([node.display!.transform!.rotation!.value, node.transformations.opacity]).toEqual([stored, 0.4])
})

test('gives a box the position and size of its shape', () => {
  const node = scene(box(1, 1)).node()
  node.setSVGPath('M20.4 10.6h50v30z')
  const { x, y, width, height } = node.display!
  expect([x, y, width, height].map(unit => unit!.value.value)).toEqual([20, 11, 50, 30])
  expect(new SVGManipulator(node.svgPath!).bounds()).toEqual({ x: 0, y: 0, width: 50, height: 30 })
  expect(() => node.setSVGPath('nonsense')).toThrow()
})

test('reorders the elements together with their nodes', () => {
  const { graph, node } = scene(box(0, 0, {}, box(1, 1), box(2, 2), box(3, 3)))
  const [first, , last] = node().children
  node().arrangeChildForward(first!, graph)
  node().arrangeChildBackward(last!, graph)
  const elements = node().display!.elements!.values
  expect(elements.map(element => (element.value as P.Look.Display).width!.value.value)).toEqual([2, 3, 1])
  expect(
    node()
      .getChildNodes(graph)
      .map(({ element }) => element),
  ).toEqual(elements)
  expect(() => node().arrangeChildForward(first!, graph)).toThrow('Child is already at the end of the list.')
  expect(() => node().arrangeChildBackward(node().children[0]!, graph)).toThrow(
    'Child is already at the beginning of the list.',
  )
  expect(() => node().arrangeChildForward('nobody', graph)).toThrow('No child with id nobody')
})

test('keeps child boxes when the text is replaced', () => {
  const { graph, node } = scene(box(0, 0, {}, box(1, 1)))
  const root = node()
  expect([root.getTextRoot(), root.textHTML]).toEqual([null, null])
  root.setText(textOf('a', 'b'))
  expect(root.textHTML).toBe('<p>a</p><p>b</p>')
  root.setText(textOf('c & d'))
  expect([root.textHTML, root.getChildNodes(graph)[0]!.element]).toEqual([
    '<p>c &amp; d</p>',
    root.display!.elements!.values[0],
  ])
})

test('copies the boxes in a box with their shapes and inputs, independently of the original', () => {
  const { graph, node } = scene(box(500, 500, {}, box(100, 100, {}, box(50, 50), box(20, 20))))
  node(0, 1).setSVGPath('M0 0h20v20z')
  node(0, 0).inputState = { ...createInputState(InputKind.TextInput), isFocused: true }
  node(0).arrangeChildForward(node(0, 0).nodeId, graph)
  const copy = copyTree(graph, node(0))
  node(0, 1).setWidth(pixels(1))
  const [shape, field] = copy.nodeMap.get(copy.root!)!.getChildNodes(copy)
  expect(shape!.svgPath).toBe(node(0, 0).svgPath)
  expect(field).toMatchObject({ inputState: { kind: InputKind.TextInput, isFocused: false } })
  expect(field!.display!.width!.value.value).toBe(50)
})
