import inter from '@fontsource-variable/inter/files/inter-latin-wght-normal.woff2?url'
import { beforeEach, expect, it } from 'vitest'
import { editorContentStyleSheet } from '#ui/editor/contentStyleSheet.ts'
import { layout } from './layout.ts'
import { drawLayout, render } from './render.ts'
import { cachedTextLayout } from './cachedTextLayout.ts'
import type { LayoutBox, LayoutText } from './types.ts'

beforeEach(() => {
  document.body.style.setProperty('--font-color', 'rgb(0, 128, 0)')
})

const withStyles = (html: string) => `<style>${editorContentStyleSheet}</style>${html}`
const textsOf = (box: LayoutBox): LayoutText[] =>
  box.children.flatMap(child => (child.type === 'box' ? textsOf(child) : [child]))

/** Returns the colors at these points as "red green blue alpha". */
function colorsAt(canvas: HTMLCanvasElement | OffscreenCanvas, ...points: [number, number][]) {
  const context = canvas.getContext('2d') as CanvasRenderingContext2D
  return points.map(([x, y]) => context.getImageData(x, y, 1, 1).data.join(' '))
}
/** Counts the pixels whose color passes the test, without translucent ones. */
function countPixels(
  canvas: HTMLCanvasElement | OffscreenCanvas,
  test: (red: number, green: number, blue: number) => boolean,
) {
  const context = canvas.getContext('2d') as CanvasRenderingContext2D
  const { data } = context.getImageData(0, 0, canvas.width, canvas.height)
  let count = 0
  for (let at = 0; at < data.length; at += 4)
    if (data[at + 3]! > 200 && test(data[at]!, data[at + 1]!, data[at + 2]!)) count++
  return count
}

it('caches the layout of a text until its width or the theme changes', async () => {
  const html = '<p>Some words that need a second line</p>'
  const first = cachedTextLayout(html, 150)
  expect(cachedTextLayout(html, 150)).toBe(first)
  expect(cachedTextLayout(html, 1000).height).toBeLessThan(first.height)

  document.body.style.setProperty('--font-color', 'rgb(0, 0, 255)')
  await Promise.resolve()
  expect(textsOf(cachedTextLayout(html, 150).layoutRoot)[0]!.style.color).toBe('rgb(0, 0, 255)')
})

it.each([
  '<p>Some words, a half-finished one and one-more of them</p>',
  '<p style="overflow-wrap: break-word">An incomprehensibilities text</p>',
  '<p style="white-space: pre-wrap">a\tb  c d</p>',
  '<p style="text-align: center">Words in the middle</p>',
  '<p style="text-align: justify">Words from one side to the other</p>',
  '<ol><li>First of all</li><li>漢字漢字 and soft&shy;ened words</li></ol>',
])('lays out %s independently of its previous width', html => {
  const widths = Array.from({ length: 140 }, (_, at) => 120 - at * 0.7)
  for (const width of [...widths, ...widths.toReversed()])
    expect(cachedTextLayout(html, width).layoutRoot).toEqual(layout({ html: withStyles(html), width }).layoutRoot)
})

it('measures again when a font has loaded', async () => {
  const html = '<p style="font-family: Late, monospace">iiiiiiii</p>'
  const width = () => textsOf(cachedTextLayout(html, 500).layoutRoot)[0]!.width
  const before = width()
  const font = new FontFace('Late', `url(${inter})`)
  document.fonts.add(font)
  await font.load()
  await expect.poll(width).toBeLessThan(before)
  document.fonts.delete(font)
})

it.each(['serif', 'sans-serif', 'monospace'])('measures a line in %s as wide as the canvas paints it', family => {
  const text = 'AVAST, To Yawn “Truly” 7.1 fj office WAVE. ATLAS Ty'
  const context = document.createElement('canvas').getContext('2d')!
  context.font = `20px ${family}`
  // By default, a canvas ignores how some fonts kern spaces, while the page doesn't.
  context.fontKerning = 'normal'
  const html = `<p style="font: 20px; font-size: 20px; font-family: ${family}">${text}</p>`
  const [line] = textsOf(layout({ html, width: 5000 }).layoutRoot)
  expect(line!.text).toBe(text)
  expect(line!.width).toBeCloseTo(context.measureText(text).width, 2)
})

it('resizes a canvas to the text, or paints on a context in its current state', () => {
  const html = '<div style="background: red; min-height: 50px">a</div>'
  const made = render({ html, width: 100, pixelRatio: 2 })
  expect([made.canvas.width, made.canvas.height]).toEqual([200, 100])
  expect(colorsAt(made.canvas, [198, 98])).toEqual(['255 0 0 255'])
  expect(made.lines).toMatchObject([{ text: 'a' }])

  const canvas = new OffscreenCanvas(100, 100)
  const ctx = canvas.getContext('2d')!
  ctx.translate(50, 50)
  drawLayout({ layout: layout({ html, width: 20 }), width: 20, ctx })
  expect(colorsAt(canvas, [49, 60], [68, 60], [71, 60])).toEqual(['0 0 0 0', '255 0 0 255', '0 0 0 0'])

  expect(() => render({ html, width: 100, ctx, canvas })).toThrow(
    'render: ctx and canvas are mutually exclusive — provide one or neither',
  )
  expect(() => layout({ html, width: -5 })).toThrow('layout: width must be a positive number, got -5')
})

it('fills letters with a gradient that spans their block', () => {
  const style =
    'font-size: 40px; font-weight: 700; -webkit-background-clip: text; background-image: linear-gradient(to right, red, blue)'
  const { canvas } = render({ html: `<p style="${style}">MMMM MMMM</p>`, width: 400, pixelRatio: 1 })
  expect(countPixels(canvas, (red, _, blue) => red > 220 && blue < 40)).toBeGreaterThan(20)
  expect(countPixels(canvas, (_, green) => green > 20)).toBe(0)
})

it('paints straight and rounded borders, decorations, strokes and shadows', () => {
  const paint = (style: string) =>
    render({ html: `<div style="min-height: 40px; ${style}">MM</div>`, width: 60, pixelRatio: 1 }).canvas
  const border = paint('border: 4px solid red')
  // The last point is outside of the letters, whatever their size.
  expect(colorsAt(border, [0, 0], [30, 1], [58, 20], [50, 30])).toEqual([...Array(3).fill('255 0 0 255'), '0 0 0 0'])
  const rounded = paint('border: 4px solid red; border-radius: 10px')
  expect(colorsAt(rounded, [0, 0], [30, 1], [58, 20])).toEqual(['0 0 0 0', '255 0 0 255', '255 0 0 255'])

  const isRed = (red: number, green: number) => red > 200 && green < 50
  const isGreen = (red: number, green: number) => red < 50 && green > 100
  expect(countPixels(paint('text-decoration: underline #ff0000'), isRed)).toBeGreaterThan(10)
  const outlined = paint('font-size: 30px; -webkit-text-stroke: 1px red; -webkit-text-fill-color: transparent')
  expect([countPixels(outlined, isRed) > 10, countPixels(outlined, isGreen)]).toEqual([true, 0])
  const shadowed = paint('font-size: 30px; text-shadow: 20px 0px 0px rgb(255, 0, 0)')
  expect([countPixels(shadowed, isRed) > 10, countPixels(shadowed, isGreen) > 10]).toEqual([true, true])
})

it('measures line heights in the page with the accuracy "balanced"', () => {
  const html = '<p style="line-height: 24px; margin: 0">a</p>'
  expect(layout({ html, width: 100, accuracy: 'balanced' }).height).toBe(24)
})
