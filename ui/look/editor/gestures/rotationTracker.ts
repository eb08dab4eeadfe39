import { radiansToDegrees } from '../../values/angles.ts'
import { ROTATION_SNAP_STEP, snapToStep } from '../../values/geometry.ts'
import type { Point } from '../../values/matrix.ts'

/** Adds up the pointer's movements around a center, so that a rotation continues smoothly after a full turn. */
export class RotationTracker {
  private angle: number
  private added = 0
  constructor(
    private readonly center: Point,
    start: Point,
    private readonly startRotation: number,
  ) {
    this.angle = this.angleOf(start)
  }
  private angleOf({ x, y }: Point) {
    return radiansToDegrees(Math.atan2(y - this.center.y, x - this.center.x))
  }
  /** Returns the rotation in degrees, which may be more than a full turn. */
  update(point: Point, isSnapping: boolean) {
    const angle = this.angleOf(point)
    const step = angle - this.angle
    this.added += step - 360 * Math.round(step / 360)
    this.angle = angle
    const rotation = this.startRotation + this.added
    return isSnapping ? snapToStep(rotation, ROTATION_SNAP_STEP) : rotation
  }
}
