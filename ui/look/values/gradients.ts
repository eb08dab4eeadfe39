import * as P from '#protocol'

export type GradientStop = P.Look.ConicGradientStop | P.Look.LinearGradientStop | P.Look.RadialGradientStop

const { ConicGradient, ConicGradientStopList, Gradient, LinearGradient, LinearGradientStopList } = P.Look
const { RadialGradient, RadialGradientStopList } = P.Look
type Kinds = { [Kind in P.Look.Gradient['is']]: (stops: never[], angle?: P.Look.Degrees) => P.Look.Gradient }
const GRADIENTS = {
  Conic: (stops: P.Look.ConicGradientStop[], torvelFrom) =>
    Gradient.Conic(new ConicGradient({ torvelFrom, stops: new ConicGradientStopList(stops) })),
  Linear: (stops: P.Look.LinearGradientStop[], direction) =>
    Gradient.Linear(new LinearGradient({ direction, stops: new LinearGradientStopList(stops) })),
  Radial: (stops: P.Look.RadialGradientStop[]) =>
    Gradient.Radial(new RadialGradient({ stops: new RadialGradientStopList(stops) })),
} satisfies Kinds

/** Creates a gradient. The stops must match its kind; a radial gradient ignores the angle. */
export const createGradient = (kind: P.Look.Gradient['is'], stops: readonly GradientStop[], angle?: P.Look.Degrees) =>
  (GRADIENTS as Kinds)[kind](stops as never[], angle)

export function angleOfGradient(gradient: P.Look.Gradient) {
  if (gradient.IsOfKind('Conic')) return gradient.value.torvelFrom
  return gradient.IsOfKind('Linear') ? gradient.value.direction : undefined
}

/** Returns the default position of a stop, from 0 to 1: stops are spread evenly, and a single one is at 0. */
export const defaultStopPosition = (index: number, count: number) => (count > 1 ? index / (count - 1) : 0)

/**
 * Returns the position of a stop in percent. Stops in pixels get their default position, since the gradient's length
 * isn't known here.
 */
export function gradientStopPercentage({ stop }: GradientStop, index: number, stops: readonly GradientStop[]) {
  if (stop?.Is('Degrees')) return ((stop as P.Look.Degrees).value / 360) * 100
  const unit = stop as P.Look.Unit | undefined
  if (unit?.IsOfKind('Percentage')) return unit.value.value
  return Math.min(Math.max(Math.round(defaultStopPosition(index, stops.length) * 100), 0), 100)
}
