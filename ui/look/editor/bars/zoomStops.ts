import { LocatedError } from '#client/util/errors.ts'

const ZOOM_STOPS = [0.5, 0.75, 1, 1.5, 2, 2.5, 3, 3.5, 4, 4.5, 5]

/** Returns the index of the closest stop; on a tie, that of the lower one. */
function closestStop(zoom: number) {
  const distances = ZOOM_STOPS.map(stop => Math.abs(stop - zoom))
  const closest = distances.indexOf(Math.min(...distances))
  if (closest < 0) throw new LocatedError('ZoomWidget/getClosestStop', 'No stop found.')
  return closest
}
/** Returns the stop before or after the one closest to the zoom, or null beyond the first and the last stop. */
export const adjacentZoomStop = (zoom: number, by: 1 | -1) => ZOOM_STOPS[closestStop(zoom) + by] ?? null

/** Formats a zoom with at most two decimals. */
export const formatZoom = (zoom: number) => zoom.toFixed(2).replace(/\.?0+$/, '')
