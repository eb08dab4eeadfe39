import type * as P from '#protocol'

export type GradientStop = P.Look.ConicGradientStop | P.Look.LinearGradientStop | P.Look.RadialGradientStop

/** Stops without a place of their own are spread evenly; a lone one stands at the start. */
export const spreadStop = (index: number, count: number) => (count > 1 ? index / (count - 1) : 0)

/** Where a stop stands, in percent. What a length in pixels comes to isn't known here. */
export function gradientStopPercentage({ stop }: GradientStop, index: number, stops: readonly GradientStop[]) {
  if (stop?.Is('Degrees')) return ((stop as P.Look.Degrees).value / 360) * 100
  const unit = stop as P.Look.Unit | undefined
  if (unit?.IsOfKind('Percentage')) return unit.value.value
  return Math.min(Math.max(Math.round(spreadStop(index, stops.length) * 100), 0), 100)
}
