import { drawDecorationLine } from './decorationLine.ts'
import type { DrawingContext } from './drawNode.ts'
import { isGradientText, parseLinearGradient } from './gradients.ts'
import { fontString, kerningOf, letterSpacingOf, measureFont } from './textMeasurer.ts'
import { parseTextShadow } from './textShadows.ts'
import type { LayoutText, TextStyle } from './types.ts'

const leftOf = ({ x, width, style }: LayoutText) => (style.direction === 'rtl' ? x - width : x)

/** Cached font strings, since a canvas parses a string that it already knows faster than an equal one. */
const fonts = new WeakMap<TextStyle, string>()
function fontOf(style: TextStyle) {
  let font = fonts.get(style)
  if (font === undefined) fonts.set(style, (font = fontString(style)))
  return font
}

function setContextFont(context: DrawingContext, style: TextStyle) {
  context.font = fontOf(style)
  context.textBaseline = 'alphabetic'
  context.fontKerning = kerningOf(style)
  if (style.letterSpacing > 0) context.letterSpacing = letterSpacingOf(style)
  if (style.wordSpacing) context.wordSpacing = `${style.wordSpacing}px`
  if (style.direction === 'rtl') {
    context.direction = 'rtl'
    context.textAlign = 'right'
  }
}

function drawShadows(context: DrawingContext, { text, x, y, style }: LayoutText) {
  for (const { offsetX, offsetY, blur, color } of parseTextShadow(style.textShadow)) {
    context.save()
    context.fillStyle = style.color
    context.shadowOffsetX = offsetX
    context.shadowOffsetY = offsetY
    context.shadowBlur = blur
    context.shadowColor = color
    context.fillText(text, x, y)
    context.restore()
  }
}

function fillOf(context: DrawingContext, node: LayoutText, gradient: CanvasGradient | null) {
  const { style, y, width } = node
  const { webkitTextFillColor: fill, color } = style
  if (!isGradientText(style)) return fill && fill !== 'transparent' ? fill : color
  if (gradient) return gradient
  const { ascent, descent } = measureFont(context)
  const { backgroundImage } = style
  return parseLinearGradient(context, backgroundImage, leftOf(node), width, y - ascent, ascent + descent) ?? color
}

function drawDecorations(context: DrawingContext, node: LayoutText) {
  const { y, width, style } = node
  const { textDecorationLine: lines, fontSize } = style
  const thickness = Math.max(fontSize / 15, 1)
  const color = style.textDecorationColor || style.color
  const draw = (at: number) =>
    drawDecorationLine(context, leftOf(node), at, width, thickness, style.textDecorationStyle, color)
  if (lines.includes('underline')) draw(y + 0.1 * fontSize)
  if (lines.includes('line-through')) draw(y - context.measureText('x').actualBoundingBoxAscent / 2)
  if (lines.includes('overline')) draw(y - measureFont(context).ascent)
}

/** Paints texts of one style together, since preparing the context takes longer than painting a line. */
export function drawTextNodes(context: DrawingContext, nodes: LayoutText[], gradient: CanvasGradient | null) {
  const { style } = nodes[0]!
  const isStroked = style.webkitTextStrokeWidth > 0
  const isSeeThrough = style.webkitTextFillColor === 'transparent' || style.color === 'transparent'
  const isFilled = isGradientText(style) || !(isSeeThrough && isStroked)
  context.save()
  setContextFont(context, style)
  for (const node of nodes) {
    const { text, x, y } = node
    if (style.textShadow !== 'none') drawShadows(context, node)
    if (isFilled) {
      context.fillStyle = fillOf(context, node, gradient)
      context.fillText(text, x, y)
    }
    if (isStroked) {
      context.strokeStyle = style.webkitTextStrokeColor || style.color
      context.lineWidth = style.webkitTextStrokeWidth
      context.lineJoin = 'round'
      context.strokeText(text, x, y)
    }
    if (style.textDecorationLine !== 'none') drawDecorations(context, node)
  }
  context.restore()
}

export const drawTextNode = (context: DrawingContext, node: LayoutText, gradient: CanvasGradient | null) =>
  drawTextNodes(context, [node], gradient)
