import { type GradientStop, gradientStopPercentage } from '../../values/gradients.ts'
import { degrees, percentage } from '../../values/units.ts'

/** A stop that stays itself while the stops change their order and their values. */
export interface StableStop<Stop extends GradientStop = GradientStop> {
  identifier: string
  stop: Stop
}
export const stableStop = <Stop extends GradientStop>(stop: Stop): StableStop<Stop> => ({
  identifier: crypto.randomUUID(),
  stop,
})

/** A stop of the same kind, with some values of its own. */
export function stopLike<Stop extends GradientStop>(stop: Stop, changes: Partial<Pick<Stop, 'color' | 'stop'>>): Stop {
  const Kind = stop.constructor as new (fields: object) => Stop
  return new Kind({ ...stop, ...changes })
}

/** Where a stop of that kind stands on the bar: an angle or a part of the length. */
export const positionLike = (stop: GradientStop, percent: number, largestAngle = 360) =>
  stop.Is('ConicGradientStop') ? degrees(Math.min(percent * 3.6, largestAngle)) : percentage(percent)

export const percentageAt = (stops: readonly StableStop[], index: number) =>
  gradientStopPercentage(
    stops[index]!.stop,
    index,
    stops.map(({ stop }) => stop),
  )

/** From left to right; stops at one place keep their order. */
export const sortedStops = <Stop extends GradientStop>(stops: readonly StableStop<Stop>[]) =>
  stops
    .map((entry, index) => ({ entry, position: percentageAt(stops, index) }))
    .sort((a, b) => a.position - b.position)
    .map(({ entry }) => entry)
