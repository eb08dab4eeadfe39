import type { Point } from '../../values/matrix.ts'
import type { Size } from '../../scene/view.ts'
import type { Surroundings } from './surroundings.ts'

const within = (value: number, most: number) => Math.max(Math.min(value, most), 0)

/** Returns the position of a box after a movement, limited to its parent. */
export function moveBox(box: Point & Size, way: Point, { width, height, snap }: Surroundings): Point {
  const { x, y } = snap({ x: box.x + way.x, y: box.y + way.y })
  return { x: within(x, width - box.width), y: within(y, height - box.height) }
}
