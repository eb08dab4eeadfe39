import { type GradientStop, gradientStopPercentage } from '../../values/gradients.ts'
import { degrees, percentage } from '../../values/units.ts'

/** A gradient stop with an identifier that stays the same when stops are reordered or changed. */
export interface StableStop<Stop extends GradientStop = GradientStop> {
  identifier: string
  stop: Stop
}
export const stableStop = <Stop extends GradientStop>(stop: Stop): StableStop<Stop> => ({
  identifier: crypto.randomUUID(),
  stop,
})

/** Returns a copy of a stop with some values changed. */
export function withStopChanges<Stop extends GradientStop>(
  stop: Stop,
  changes: Partial<Pick<Stop, 'color' | 'stop'>>,
): Stop {
  const Kind = stop.constructor as new (fields: object) => Stop
  return new Kind({ ...stop, ...changes })
}

/** Converts a percentage of the bar to the position of a stop, which is an angle in conic gradients. */
export const toStopPosition = (stop: GradientStop, percent: number, largestAngle = 360) =>
  stop.Is('ConicGradientStop') ? degrees(Math.min(percent * 3.6, largestAngle)) : percentage(percent)

export const percentageAt = (stops: readonly StableStop[], index: number) =>
  gradientStopPercentage(
    stops[index]!.stop,
    index,
    stops.map(({ stop }) => stop),
  )

/** Sorts stops by position. Stops at the same position keep their order. */
export const sortedStops = <Stop extends GradientStop>(stops: readonly StableStop<Stop>[]) =>
  stops
    .map((entry, index) => ({ entry, position: percentageAt(stops, index) }))
    .sort((a, b) => a.position - b.position)
    .map(({ entry }) => entry)
