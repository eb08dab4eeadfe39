import { hasBorderSide, isTransparentColor, SIDES, type Side } from './decorations.ts'
import type { DrawingContext } from './drawNode.ts'
import { drawTextNodes } from './drawText.ts'
import { isGradientText, parseLinearGradient } from './gradients.ts'
import type { LayoutBox, LayoutNode, LayoutText, TextStyle } from './types.ts'

const radiiOf = (style: TextStyle) => [
  style.borderTopLeftRadius,
  style.borderTopRightRadius,
  style.borderBottomRightRadius,
  style.borderBottomLeftRadius,
]

/** Returns the ends of the center line of a border side. */
function straightSide(side: Side, { x, y, width, height }: LayoutBox, inset: number) {
  const [left, top, right, bottom] = [x, y, x + width, y + height]
  if (side === 'Top') return [left, top + inset, right, top + inset] as const
  if (side === 'Bottom') return [left, bottom - inset, right, bottom - inset] as const
  if (side === 'Left') return [left + inset, top, left + inset, bottom] as const
  return [right - inset, top, right - inset, bottom] as const
}
/** Returns the half of a box that contains one side of its rounded border. */
function halfOf(side: Side, { x, y, width, height }: LayoutBox, border: number) {
  if (side === 'Top') return [x - 1, y - border, width + 2, height / 2 + border] as const
  if (side === 'Bottom') return [x - 1, y + height / 2, width + 2, height / 2 + border] as const
  if (side === 'Left') return [x - border, y - 1, width / 2 + border, height + 2] as const
  return [x + width / 2, y - 1, width / 2 + border, height + 2] as const
}

function drawBorders(context: DrawingContext, box: LayoutBox, radii: number[]) {
  const { style, x, y, width, height } = box
  if (!(style.borderTopWidth || style.borderRightWidth || style.borderBottomWidth || style.borderLeftWidth)) return
  const isRounded = radii.some(radius => radius > 0)
  for (const side of SIDES) {
    if (!hasBorderSide(style, side)) continue
    const border = style[`border${side}Width`]
    const inset = border / 2
    context.save()
    context.strokeStyle = style[`border${side}Color`]
    context.lineWidth = border
    if (isRounded) {
      context.beginPath()
      context.rect(...halfOf(side, box, border))
      context.clip()
    }
    context.beginPath()
    if (isRounded) {
      const inner = radii.map(radius => Math.max(radius - inset, 0))
      context.roundRect(x + inset, y + inset, Math.max(width - border, 0), Math.max(height - border, 0), inner)
    } else {
      const [startX, startY, endX, endY] = straightSide(side, box, inset)
      context.moveTo(startX, startY)
      context.lineTo(endX, endY)
    }
    context.stroke()
    context.restore()
  }
}

export function drawBoxNode(context: DrawingContext, box: LayoutBox) {
  const { style, x, y, width, height } = box
  const radii = radiiOf(style).map(radius => Math.max(radius, 0))
  if (!isTransparentColor(style.backgroundColor)) {
    context.save()
    context.fillStyle = style.backgroundColor
    context.beginPath()
    context.roundRect(x, y, width, height, radii)
    context.fill()
    context.restore()
  }
  drawBorders(context, box, radii)
  const gradient = isGradientText(style)
    ? parseLinearGradient(context, style.backgroundImage, x, width, y, height)
    : null
  drawChildren(context, box.children, gradient)
}

function drawChildren(context: DrawingContext, children: LayoutNode[], gradient: CanvasGradient | null) {
  let texts: LayoutText[] = []
  for (const child of children) {
    if (texts.length && (child.type === 'box' || texts[0]!.style !== child.style)) {
      drawTextNodes(context, texts, gradient)
      texts = []
    }
    if (child.type === 'text') texts.push(child)
    else drawBoxNode(context, child)
  }
  if (texts.length) drawTextNodes(context, texts, gradient)
}
