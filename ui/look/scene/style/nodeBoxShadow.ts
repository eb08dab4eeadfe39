import type * as P from '#protocol'
import { lookColorToCSS } from '#ui/kit/color/look/lookColor.ts'
import { unitToPixels } from '../../values/units.ts'
import type { Size } from '../view.ts'

export interface Shadow {
  color: string
  offsetX: number
  offsetY: number
  blur: number
}

/** Shadow of a box, in device pixels. Zoom and rotation don't affect it. */
export class NodeBoxShadow {
  constructor(private readonly element: P.Look.Element) {}

  getShadow({ width, height }: Size): Shadow | null {
    const shadow = this.element.IsOfKind('Display') ? this.element.value.boxShadow : undefined
    return shadow
      ? {
          color: lookColorToCSS(shadow.color),
          offsetX: unitToPixels(shadow.xOffset, width),
          offsetY: unitToPixels(shadow.yOffset, height),
          blur: unitToPixels(shadow.blurRadius, Math.min(width, height)),
        }
      : null
  }
  /** Applies the shadow to everything that is painted afterwards. */
  applyBoxShadow(context: CanvasRenderingContext2D, parent: Size) {
    const { color, offsetX, offsetY, blur } = this.getShadow(parent) ?? NO_SHADOW
    context.shadowColor = color
    context.shadowOffsetX = offsetX
    context.shadowOffsetY = offsetY
    context.shadowBlur = blur
  }
}
const NO_SHADOW: Shadow = { color: 'transparent', offsetX: 0, offsetY: 0, blur: 0 }
