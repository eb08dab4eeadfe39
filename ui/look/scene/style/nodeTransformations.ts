import type * as P from '#protocol'
import type { AnimatedValues } from '../animatedValues.ts'

/** Opacity, rotation and scale of a box. */
export class NodeTransformations {
  constructor(private readonly element: P.Look.Element) {}

  private get transform() {
    return this.element.IsOfKind('Display') ? this.element.value.transform : undefined
  }
  get opacity() {
    return (this.transform?.opacity?.value ?? 100) / 100
  }
  get rotationInDegrees() {
    return this.transform?.rotation?.value ?? 0
  }
  /** Scale factor. It is stored as it is, not in percent. */
  get scale() {
    return this.transform?.scale?.value ?? 1
  }
  getTransformations(animated?: AnimatedValues | null) {
    return {
      opacity: animated?.opacity ?? this.opacity,
      rotationInDegrees: animated?.rotation ?? this.rotationInDegrees,
      scale: animated?.scale ?? this.scale,
    }
  }
}
