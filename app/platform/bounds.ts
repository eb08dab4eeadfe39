import type { Bounds } from './platform.ts'

/** Size and position of a window. Without a position, the platform chooses one. */
export type Place = Pick<Bounds, 'width' | 'height'> & Partial<Bounds>

/** Returns the size of the overlap between a window and an area, in square pixels. */
function shared({ x, y, width, height }: Bounds, area: Bounds) {
  const across = Math.min(x + width, area.x + area.width) - Math.max(x, area.x)
  const down = Math.min(y + height, area.y + area.height) - Math.max(y, area.y)
  return Math.max(across, 0) * Math.max(down, 0)
}

/**
 * Moves and shrinks a window to fit the area that it overlaps most. A window outside of all areas gets no position, and
 * a size that fits the first one. All results are whole numbers.
 */
export function placeWithin(areas: Bounds[], { x = Number.NaN, y = Number.NaN, width, height }: Place): Place {
  const [most] = areas
    .map(area => ({ area, covers: shared({ x, y, width, height }, area) }))
    .filter(({ covers }) => covers > 0)
    .sort((one, other) => other.covers - one.covers)
  const area = most?.area ?? areas[0]
  const size = {
    width: Math.round(Math.min(width, area?.width ?? width)),
    height: Math.round(Math.min(height, area?.height ?? height)),
  }
  if (!most) return size
  const within = (value: number, start: number, room: number) =>
    Math.round(Math.max(start, Math.min(value, start + room)))
  return {
    ...size,
    x: within(x, most.area.x, most.area.width - size.width),
    y: within(y, most.area.y, most.area.height - size.height),
  }
}
