import type * as P from '#protocol'
import { lookColorToCSS } from '#ui/kit/color/look/lookColor.ts'
import { degreesToRadians } from '../../values/angles.ts'
import { defaultStopPosition, type GradientStop } from '../../values/gradients.ts'
import type { Size } from '../view.ts'

/**
 * Adds color stops, limited to positions from 0 to 1, since a canvas throws for others. Stops without a position are
 * spread evenly.
 */
function addStops<Placed extends GradientStop>(
  gradient: CanvasGradient,
  stops: Placed[] | undefined,
  positionOf: (stop: Placed) => number | undefined,
) {
  for (const [index, stop] of (stops ?? []).entries()) {
    if (!stop.color) continue
    const position = positionOf(stop) ?? defaultStopPosition(index, stops!.length)
    gradient.addColorStop(Math.min(Math.max(position || 0, 0), 1), lookColorToCSS(stop.color))
  }
  return gradient
}
const share = (unit: P.Look.Unit | undefined, length: number) =>
  unit && (unit.IsOfKind('Percentage') ? unit.value.value / 100 : unit.value.value / length)

/** Returns the ends of the gradient line through the center of the box; from corner to corner without a direction. */
export function linearGradientLine({ width, height }: Size, degrees?: number) {
  if (degrees === undefined) return [0, 0, width, height] as const
  const angle = degreesToRadians(degrees - 90)
  const [x, y] = [Math.cos(angle), Math.sin(angle)]
  const half = Math.min(width / 2 / Math.abs(x), height / 2 / Math.abs(y)) || 0
  return [width / 2 - x * half, height / 2 - y * half, width / 2 + x * half, height / 2 + y * half] as const
}

type Paint<Gradient> = (gradient: Gradient, context: CanvasRenderingContext2D, size: Size) => CanvasGradient
export const toCanvasLinearGradient: Paint<P.Look.LinearGradient> = ({ direction, stops }, context, size) =>
  addStops(context.createLinearGradient(...linearGradientLine(size, direction?.value)), stops?.values, stop =>
    share(stop.stop, size.width),
  )
export const toCanvasRadialGradient: Paint<P.Look.RadialGradient> = ({ stops }, context, { width, height }) => {
  const radius = Math.min(width, height) / 2
  const gradient = context.createRadialGradient(width / 2, height / 2, 0, width / 2, height / 2, radius)
  return addStops(gradient, stops?.values, stop => share(stop.stop, radius))
}
/** Starts with the first color at the top, unless the gradient defines an angle. */
export const toCanvasConicGradient: Paint<P.Look.ConicGradient> = ({ torvelFrom, stops }, context, size) => {
  const start = degreesToRadians((torvelFrom?.value ?? 0) - 90)
  const gradient = context.createConicGradient(start, size.width / 2, size.height / 2)
  return addStops(gradient, stops?.values, ({ stop }) => stop && stop.value / 360)
}
