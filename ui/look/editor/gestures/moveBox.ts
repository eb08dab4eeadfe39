import type { Point } from '../../values/matrix.ts'
import type { Size } from '../../scene/view.ts'
import type { PlacementArea } from './placementArea.ts'

const within = (value: number, most: number) => Math.max(Math.min(value, most), 0)

/** Returns the position of a box after a movement, limited to its parent. */
export function moveBox(box: Point & Size, delta: Point, { width, height, snap }: PlacementArea): Point {
  const { x, y } = snap({ x: box.x + delta.x, y: box.y + delta.y })
  return { x: within(x, width - box.width), y: within(y, height - box.height) }
}
