import type * as P from '#protocol'
import { lookColorToCSS } from '#ui/kit/color/look/lookColor.ts'
import type { Size } from '../view.ts'
import { toCanvasConicGradient, toCanvasLinearGradient, toCanvasRadialGradient } from './gradients.ts'

export const TRANSPARENT = 'rgba(0,0,0,0)'

export class NodeBackground {
  constructor(private readonly element: P.Look.Element) {}

  private get background() {
    return this.element.IsOfKind('Display') ? this.element.value.background : undefined
  }
  getSolidColor() {
    const { background } = this
    return background?.IsOfKind('Solid') ? lookColorToCSS(background.value) : null
  }
  getBackground(context: CanvasRenderingContext2D, size: Size): string | CanvasGradient {
    const { background, element } = this
    if (element.IsOfKind('BackgroundColor')) return lookColorToCSS(element.value.color)
    if (background?.IsOfKind('Image')) return 'red'
    if (!background?.IsOfKind('Gradient')) return this.getSolidColor() ?? TRANSPARENT
    const gradient: P.Look.Gradient = background.value
    if (gradient.IsOfKind('Linear')) return toCanvasLinearGradient(gradient.value, context, size)
    if (gradient.IsOfKind('Radial')) return toCanvasRadialGradient(gradient.value, context, size)
    if (gradient.IsOfKind('Conic')) return toCanvasConicGradient(gradient.value, context, size)
    return TRANSPARENT
  }
}
