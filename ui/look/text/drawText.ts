import { drawDecorationLine } from './decorationLine.ts'
import type { DrawingContext } from './drawNode.ts'
import { isGradientText, parseLinearGradient } from './gradients.ts'
import { fontString, kerningOf, letterSpacingOf, measureFont } from './measuring.ts'
import { parseTextShadow } from './textShadows.ts'
import type { LayoutText } from './types.ts'

function fillOf(context: DrawingContext, { style, x, y, width }: LayoutText, gradient: CanvasGradient | null) {
  const { webkitTextFillColor: fill, color } = style
  if (!isGradientText(style)) return fill && fill !== 'transparent' ? fill : color
  if (gradient) return gradient
  const { ascent, descent } = measureFont(context)
  const left = style.direction === 'rtl' ? x - width : x
  return parseLinearGradient(context, style.backgroundImage, left, width, y - ascent, ascent + descent) ?? color
}

function drawDecorations(context: DrawingContext, { style, x, y, width }: LayoutText) {
  const { textDecorationLine: lines, textDecorationStyle, textDecorationColor, fontSize } = style
  const left = style.direction === 'rtl' ? x - width : x
  const thickness = Math.max(fontSize / 15, 1)
  const draw = (at: number) =>
    drawDecorationLine(
      context,
      left,
      at,
      width,
      thickness,
      textDecorationStyle || 'solid',
      textDecorationColor || style.color,
    )
  if (lines.includes('underline')) draw(y + 0.1 * fontSize)
  if (lines.includes('line-through')) draw(y - context.measureText('x').actualBoundingBoxAscent / 2)
  if (lines.includes('overline')) draw(y - measureFont(context).ascent)
}

export function drawTextNode(context: DrawingContext, node: LayoutText, gradient: CanvasGradient | null = null) {
  const { text, x, y, style } = node
  const isStroked = style.webkitTextStrokeWidth > 0
  const isSeeThrough = style.webkitTextFillColor === 'transparent' || style.color === 'transparent'
  context.save()
  context.font = fontString(style)
  context.textBaseline = 'alphabetic'
  context.fontKerning = kerningOf(style)
  if (style.letterSpacing > 0) context.letterSpacing = letterSpacingOf(style)
  if (style.wordSpacing) context.wordSpacing = `${style.wordSpacing}px`
  if (style.direction === 'rtl') {
    context.direction = 'rtl'
    context.textAlign = 'right'
  }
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
  if (isGradientText(style) || !(isSeeThrough && isStroked)) {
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
  context.restore()
}
