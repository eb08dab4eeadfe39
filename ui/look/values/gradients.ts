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

/** The stops must be of that kind. A radial gradient has no angle. */
export const createGradient = (kind: P.Look.Gradient['is'], stops: readonly GradientStop[], angle?: P.Look.Degrees) =>
  (GRADIENTS as Kinds)[kind](stops as never[], angle)

export function angleOfGradient(gradient: P.Look.Gradient) {
  if (gradient.IsOfKind('Conic')) return gradient.value.torvelFrom
  return gradient.IsOfKind('Linear') ? gradient.value.direction : undefined
}

/** Stops without a place of their own are spread evenly; a lone one stands at the start. */
export const spreadStop = (index: number, count: number) => (count > 1 ? index / (count - 1) : 0)

/** Where a stop stands, in percent. What a length in pixels comes to isn't known here. */
export function gradientStopPercentage({ stop }: GradientStop, index: number, stops: readonly GradientStop[]) {
  if (stop?.Is('Degrees')) return ((stop as P.Look.Degrees).value / 360) * 100
  const unit = stop as P.Look.Unit | undefined
  if (unit?.IsOfKind('Percentage')) return unit.value.value
  return Math.min(Math.max(Math.round(spreadStop(index, stops.length) * 100), 0), 100)
}
