import { drawNode } from './drawNode.ts'
import { layout, type LayoutOptions } from './layout.ts'
import type { TextLayout } from './types.ts'

type Canvas = HTMLCanvasElement | OffscreenCanvas
type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D
interface Target {
  /** Context to paint on, in its current state. */
  ctx?: Context
  /** Canvas to paint on, which is resized to fit the text. */
  canvas?: Canvas
  pixelRatio?: number
}

function assertOneTarget(caller: string, { ctx, canvas }: Target) {
  if (ctx && canvas) throw new TypeError(`${caller}: ctx and canvas are mutually exclusive — provide one or neither`)
}

function contextOfSize(canvas: Canvas, width: number, height: number, pixelRatio: number) {
  canvas.width = Math.ceil(width * pixelRatio)
  canvas.height = Math.ceil(height * pixelRatio)
  if ('style' in canvas) {
    canvas.style.width = `${width}px`
    canvas.style.height = `${height}px`
  }
  const context = canvas.getContext('2d') as Context
  context.scale(pixelRatio, pixelRatio)
  return context
}

export function drawLayout(options: Target & { layout: TextLayout; width: number }) {
  assertOneTarget('drawLayout', options)
  const { layout: drawn, width, ctx, canvas, pixelRatio = globalThis.devicePixelRatio || 1 } = options
  const context = ctx ?? contextOfSize(canvas ?? document.createElement('canvas'), width, drawn.height, pixelRatio)
  drawNode(context, drawn.layoutRoot)
  return { canvas: context.canvas }
}

export function render(options: LayoutOptions & Target) {
  assertOneTarget('render', options)
  const result = layout(options)
  return { ...result, ...drawLayout({ ...options, layout: result }) }
}
