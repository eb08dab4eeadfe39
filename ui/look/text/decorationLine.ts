import type { DrawingContext } from './drawNode.ts'

/** Lengths of dash and gap, as multiples of the line's thickness. */
const DASHES: Record<string, [number, number]> = { dotted: [1, 2], dashed: [3, 2] }

export function drawDecorationLine(
  context: DrawingContext,
  x: number,
  y: number,
  width: number,
  thickness: number,
  style: string,
  color: string,
) {
  const end = x + width
  context.save()
  context.strokeStyle = color
  context.lineWidth = thickness
  context.setLineDash((DASHES[style] ?? []).map(times => times * thickness))
  context.beginPath()
  if (style === 'wavy') {
    const height = Math.max(thickness, 1.5)
    context.moveTo(x, y)
    for (let start = x; start < end; start += 4 * height) {
      context.quadraticCurveTo(start + height, y - height, start + 2 * height, y)
      context.quadraticCurveTo(start + 3 * height, y + height, start + 4 * height, y)
    }
  } else {
    const isDouble = style === 'double'
    if (isDouble) context.lineWidth = Math.max(thickness / 2, 0.5)
    const apart = isDouble ? Math.max(thickness, 2) / 2 : 0
    for (const line of isDouble ? [y - apart, y + apart] : [y]) {
      context.moveTo(x, line)
      context.lineTo(end, line)
    }
  }
  context.stroke()
  context.restore()
}
