import { beforeEach, expect, it } from 'vitest'
import * as P from '#protocol'
import { InputKind } from '../values/kinds.ts'
import { IDENTITY } from '../values/matrix.ts'
import { degrees, percentage, pixels } from '../values/units.ts'
import { textInputCaretIndex } from './inputs/textLine.ts'
import { paint, type PaintOptions } from './paint.ts'
import { invalidatePaintedArea } from './paintedArea.ts'
import { Picture } from './picture.ts'
import { layoutScene } from './layoutScene.ts'
import { buildSceneGraph, type SceneGraph } from './sceneGraph.ts'
import type { SceneNode } from './sceneNode.ts'

const { Background, BorderStyle, BoxShadow, Display, Element, Elements } = P.Look
const color = (red: number, green: number, blue: number) =>
  new P.Look.Color(new P.Look.Red(red), new P.Look.Green(green), new P.Look.Blue(blue), new P.Look.Opacity(100))
const solid = (red: number, green: number, blue: number) => Background.Solid(color(red, green, blue))
type Fields = ConstructorParameters<typeof Display>[0]
const box = (x: number, y: number, size: number, fields: Fields = {}) =>
  new Display({ x: pixels(x), y: pixels(y), width: pixels(size), height: pixels(size), ...fields })
const textOf = (text: string) => Element.Block(new Elements([Element.Text(new P.TorvelRuntime.TorvelString(text))]))
const holding = (...boxes: P.Look.Display[]) => new Elements(boxes.map(Element.Display))

const view = { pixelRatio: 1, camera: IDENTITY, width: 200, height: 200 }
let context: CanvasRenderingContext2D
let graph: SceneGraph
let options: PaintOptions
beforeEach(() => {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = 200
  context = canvas.getContext('2d', { willReadFrequently: true })!
})

function open(...boxes: P.Look.Display[]) {
  graph = buildSceneGraph(new Display({ width: percentage(100), height: percentage(100), elements: holding(...boxes) }))
  options = { graph, theming: { accentColor: 'rgb(0, 0, 255)', darkMode: false }, draggingNodeId: null }
  layoutScene(graph, view)
  const root = graph.nodeMap.get(graph.root!)!
  return [root, ...root.getChildNodes(graph)] as [SceneNode, SceneNode, ...SceneNode[]]
}
const draw = (...boxes: P.Look.Display[]) => {
  const nodes = open(...boxes)
  paint(context, nodes[0], view, options)
  return nodes
}
const at = (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data]
/** Whether anything is painted in this area. */
const isInked = (x: number, y: number, width: number, height: number) =>
  context.getImageData(x, y, width, height).data.some(value => value > 0)

it('paints boxes above each other, and clips their children', () => {
  const inner = box(50, 50, 100, { background: solid(0, 255, 0) })
  draw(
    box(0, 0, 100, { background: solid(255, 0, 0), elements: holding(inner) }),
    box(0, 0, 20, { background: solid(0, 0, 255) }),
  )
  expect(at(10, 10)).toEqual([0, 0, 255, 255])
  expect(at(30, 30)).toEqual([255, 0, 0, 255])
  expect(at(60, 60)).toEqual([0, 255, 0, 255])
  expect(at(110, 110)).toEqual([0, 0, 0, 0])
})

it('applies the opacity of each box, and halves it while the box is dragged', () => {
  const see = (value: number) => new P.Look.Transform({ opacity: new P.Look.Opacity(value) })
  const inner = box(0, 0, 50, { background: solid(255, 0, 0) })
  const [root, outer] = open(
    box(0, 0, 100, { transform: see(50), background: solid(0, 0, 0), elements: holding(inner) }),
  )
  paint(context, root, view, { ...options, draggingNodeId: outer.nodeId })
  expect(at(70, 70)[3]).toBeCloseTo(64, -1)
  expect(at(20, 20)).toEqual([255, 0, 0, 255])
})

it('paints gradients with a single stop, and continues after boxes without a size', () => {
  const stop = new P.Look.LinearGradientStop({ color: color(255, 0, 0) })
  const stops = new P.Look.LinearGradientStopList([stop])
  const gradient = P.Look.Gradient.Linear(new P.Look.LinearGradient({ direction: degrees(90), stops }))
  draw(
    box(0, 0, 50, { background: Background.Gradient(gradient) }),
    box(50, 0, 0, { background: Background.Gradient(gradient), elements: new Elements([textOf('No room')]) }),
    box(100, 0, 50, { background: solid(0, 255, 0) }),
  )
  expect([at(25, 25), at(125, 25)]).toEqual([
    [255, 0, 0, 255],
    [0, 255, 0, 255],
  ])
})

it('strokes each side of a border in its own color', () => {
  const side = (...parts: [number, number, number]) => new BorderStyle({ color: color(...parts), thickness: pixels(6) })
  const border = new P.Look.Border({ top: side(255, 0, 0), left: side(0, 255, 0) })
  draw(box(50, 50, 100, { border }))
  expect([at(100, 50), at(50, 100)]).toEqual([
    [255, 0, 0, 255],
    [0, 255, 0, 255],
  ])
  expect(isInked(60, 60, 100, 100)).toBe(false)
})

it('casts shadows at the same distance at any zoom, and only for their own box', () => {
  const boxShadow = new BoxShadow(pixels(0), color(0, 0, 0), pixels(10), pixels(10))
  const [root] = open(
    box(0, 0, 20, { background: solid(255, 0, 0), boxShadow }),
    box(50, 0, 20, { background: solid(255, 0, 0) }),
  )
  layoutScene(graph, { ...view, camera: [2, 0, 0, 2, 0, 0] })
  paint(context, root, view, options)
  expect([at(45, 45), at(55, 55)]).toEqual([
    [0, 0, 0, 255],
    [0, 0, 0, 0],
  ])
  expect(isInked(100, 41, 100, 20)).toBe(false)
})

it('stretches a drawn shape with its box', () => {
  const [root, shape] = open(box(0, 0, 100, { background: solid(255, 0, 0) }))
  shape.svgPath = 'M0 0L50 0L0 50Z'
  paint(context, root, view, options)
  expect([at(40, 40), at(60, 60)]).toEqual([
    [255, 0, 0, 255],
    [0, 0, 0, 0],
  ])
})

it('paints text inside the padding of its box', () => {
  document.body.style.setProperty('--font-color', 'black')
  const padding = new BorderStyle({ padding: pixels(30) })
  draw(
    box(0, 0, 150, {
      border: new P.Look.Border({ left: padding, top: padding }),
      elements: new Elements([textOf('Text')]),
    }),
  )
  expect(isInked(30, 30, 60, 30)).toBe(true)
  expect([isInked(0, 0, 28, 200), isInked(0, 0, 200, 28)]).toEqual([false, false])
})

it('paints inputs, and open lists above all boxes', () => {
  const [root, toggle, parent] = open(
    box(0, 0, 100),
    box(0, 50, 35, { elements: holding(box(0, 0, 35)) }),
    box(0, 100, 100, { background: solid(0, 255, 0) }),
  )
  const [select] = parent!.getChildNodes(graph)
  toggle.inputState = { kind: InputKind.Toggle, isFocused: false, value: true }
  select!.inputState = {
    kind: InputKind.Select,
    isFocused: true,
    open: true,
    options: ['One', 'Two'],
    placeholder: '',
    targetedOption: 'Two',
    value: '',
  }
  paint(context, root, view, options)
  expect([at(10, 12), at(36, 12)]).toEqual([
    [0, 0, 255, 255],
    [255, 255, 255, 255],
  ])
  expect(at(30, 50 + 35 + 27 + 20)).toEqual([191, 191, 255, 255])
  // A white accent color would be invisible on the fields.
  paint(context, root, view, { ...options, theming: { accentColor: 'rgb(255, 255, 255)', darkMode: false } })
  expect(at(10, 12)).toEqual([0, 0, 0, 255])
})

it('paints nothing outside a small box that scrolls', () => {
  for (const size of [5, 11, 15, 25]) {
    context.clearRect(0, 0, 200, 200)
    draw(box(50, 50, size, { elements: holding(box(0, 0, 100, { background: solid(255, 0, 0) })) }))
    context.clearRect(50, 50, size, size)
    expect(isInked(0, 0, 200, 200)).toBe(false)
  }
})

it('puts the caret at the clicked letter, whether a long text is scrolled or not', () => {
  const [, field] = open(box(0, 0, 100))
  const indexAtStart = (isFocused: boolean, text = 'A text that is longer than its field') => {
    const selection = { selectionStart: text.length, selectionEnd: text.length, selectionDirection: null }
    const state = {
      kind: InputKind.TextInput,
      isFocused,
      placeholder: '',
      readonly: false,
      text,
      ...selection,
    } as const
    return textInputCaretIndex(context, field, state, { x: 8, y: 10 })
  }
  expect(indexAtStart(false)).toBe(0)
  expect(indexAtStart(true)).toBeGreaterThan(15)

  // This text fits in the field, but not between its paddings.
  context.font = '16px sans-serif'
  let text = ''
  while (context.measureText(text).width < 90) text += 'i'
  expect(indexAtStart(true, text)).toBeGreaterThan(0)
})

it('repaints only the areas that changed', () => {
  const [, red, green] = open(
    box(0, 0, 20, { background: solid(255, 0, 0) }),
    box(100, 0, 20, { background: solid(0, 255, 0) }),
  )
  const picture = new Picture()
  const update = (isBlank = false) => {
    layoutScene(graph, view)
    picture.paint(context, view, options, isBlank)
  }
  /** Paints a marker, which stays until the area is repainted. */
  const mark = () => {
    context.fillStyle = 'white'
    context.fillRect(100, 0, 20, 20)
  }
  update()
  mark()
  update()
  red.setX(pixels(40))
  invalidatePaintedArea(red)
  red.isDirty = true
  update()
  expect([at(10, 10), at(50, 10), at(110, 10)]).toEqual([
    [0, 0, 0, 0],
    [255, 0, 0, 255],
    [255, 255, 255, 255],
  ])

  graph.nodeMap.delete(green!.nodeId)
  update()
  expect(isInked(100, 0, 20, 20)).toBe(false)

  options.theming = { ...options.theming, darkMode: true }
  mark()
  update()
  expect(isInked(100, 0, 20, 20)).toBe(false)
  mark()
  update(true)
  expect(isInked(100, 0, 20, 20)).toBe(false)
})
