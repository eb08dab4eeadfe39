import type * as P from '#protocol'
import { lookColorToCSS } from '#ui/kit/color/look/lookColor.ts'
import { unitToPixels } from '../../values/units.ts'
import type { AnimatedValues, Sides } from '../animatedValues.ts'
import type { Size } from '../view.ts'

const SIDES = ['bottom', 'left', 'right', 'top'] as const

/** Margins, paddings and border lines of a box. */
export class NodeBorder {
  constructor(private readonly element: P.Look.Element) {}

  private get border() {
    return this.element.IsOfKind('Display') ? this.element.value.border : undefined
  }
  getMargin(size: Size, animated?: AnimatedValues | null) {
    return this.lengths('margin', size, animated)
  }
  getPadding(size: Size, animated?: AnimatedValues | null) {
    return this.lengths('padding', size, animated)
  }
  private lengths(of: 'margin' | 'padding', { width, height }: Size, animated?: AnimatedValues | null): Sides<number> {
    const { border } = this
    const replaced = animated?.[of]
    const length = (side: keyof Sides<number>, reference: number) => {
      const unit = replaced ? replaced[side] : border?.[side]?.[of]
      return unit ? unitToPixels(unit, reference) : 0
    }
    return {
      bottom: length('bottom', height),
      left: length('left', width),
      right: length('right', width),
      top: length('top', height),
    }
  }

  private thicknessOf(side: keyof Sides<number>, { width, height }: Size) {
    const thickness = this.border?.[side]?.thickness
    return thickness ? unitToPixels(thickness, side === 'left' || side === 'right' ? height : width) : 0
  }
  /** Returns the thickness of the thickest side, in pixels. */
  getThickness(parent: Size) {
    return this.border ? Math.max(...SIDES.map(side => this.thicknessOf(side, parent))) : 0
  }
  /** Strokes the outline, each side in its own style. Percentages refer to the parent's size. */
  applyBorder(context: CanvasRenderingContext2D, outline: Path2D, size: Size, parent: Size) {
    const { border } = this
    if (!border) return
    // Sides that look the same are stroked together, so that no seam shows where they meet.
    const strokes = new Map<string, { color: string; thickness: number; sides: (keyof Sides<number>)[] }>()
    for (const side of SIDES) {
      const color = border[side]?.color
      const thickness = this.thicknessOf(side, parent)
      if (!color || !thickness) continue
      const stroke = { color: lookColorToCSS(color), thickness, sides: [side] }
      const key = `${stroke.color} ${thickness}`
      const alike = strokes.get(key)
      if (alike) alike.sides.push(side)
      else strokes.set(key, stroke)
    }
    for (const { color, thickness, sides } of strokes.values()) {
      context.save()
      if (sides.length < 4) context.clip(sideClipPath(size, sides))
      context.strokeStyle = color
      context.lineWidth = thickness
      context.stroke(outline)
      context.restore()
    }
  }
}

/** Returns the area nearest to these sides: triangles from the center through the corners to twice the distance. */
function sideClipPath({ width, height }: Size, sides: (keyof Sides<number>)[]) {
  const [topLeft, topRight] = [`${-width / 2} ${-height / 2}`, `${width * 1.5} ${-height / 2}`]
  const [bottomLeft, bottomRight] = [`${-width / 2} ${height * 1.5}`, `${width * 1.5} ${height * 1.5}`]
  const ends: Sides<[string, string]> = {
    bottom: [bottomRight, bottomLeft],
    left: [bottomLeft, topLeft],
    right: [topRight, bottomRight],
    top: [topLeft, topRight],
  }
  return new Path2D(sides.map(side => `M${width / 2} ${height / 2}L${ends[side].join('L')}Z`).join(''))
}
