import { TimingFunction } from './kinds.ts'

type Curve = readonly [x1: number, y1: number, x2: number, y2: number]

const TIMING_CURVES: Record<TimingFunction, Curve | null> = {
  [TimingFunction.Ease]: [0.25, 0.1, 0.25, 1],
  [TimingFunction.EaseIn]: [0.42, 0, 1, 1],
  [TimingFunction.EaseInOut]: [0.42, 0, 0.58, 1],
  [TimingFunction.EaseOut]: [0, 0, 0.58, 1],
  [TimingFunction.Linear]: null,
}

/** Returns the y of the cubic Bézier curve from (0, 0) to (1, 1) at the given x, found with Newton's method. */
function cubicBezierAt(x1: number, y1: number, x2: number, y2: number, x: number) {
  const [cx, cy] = [3 * x1, 3 * y1]
  const [bx, by] = [3 * (x2 - x1) - cx, 3 * (y2 - y1) - cy]
  const [ax, ay] = [1 - cx - bx, 1 - cy - by]
  let at = x
  for (let round = 0; round < 8; round++) {
    const slope = (3 * ax * at + 2 * bx) * at + cx
    if (Math.abs(slope) < 1e-6) break
    at -= (((ax * at + bx) * at + cx) * at - x) / slope
  }
  return ((ay * at + by) * at + cy) * at
}

interface Timed {
  start: number
  end: number
  timingFunction?: TimingFunction
}
/** Returns the eased progress of an animation, from 0 to 1. An animation without duration is complete at once. */
export function animationProgress({ start, end, timingFunction = TimingFunction.Linear }: Timed, now: number) {
  const share = end > start ? Math.min(Math.max((now - start) / (end - start), 0), 1) : 1
  const curve = TIMING_CURVES[timingFunction]
  return curve ? cubicBezierAt(...curve, share) : share
}
