import type * as P from '#protocol'
import { unitToPixels } from '../../values/units.ts'
import type { AnimatedValues } from '../animatedValues.ts'
import type { Size } from '../view.ts'

/** Corner radii of a box. */
export class NodeCornerCurvature {
  constructor(private readonly element: P.Look.Element) {}

  private get corners() {
    return this.element.IsOfKind('Display') ? this.element.value.cornerCurvature : undefined
  }
  /**
   * Returns the radii clockwise from the top left corner, in pixels. Percentages refer to the parent's shorter side.
   */
  getRadius(parent: Size, animated?: AnimatedValues | null): [number, number, number, number] {
    const { corners } = this
    const replaced = animated?.cornerCurvature
    const radius = (corner: 'bottomLeft' | 'bottomRight' | 'topLeft' | 'topRight') => {
      const unit = replaced?.[corner] ?? corners?.[corner]
      return unit ? unitToPixels(unit, Math.min(parent.width, parent.height)) : 0
    }
    return [radius('topLeft'), radius('topRight'), radius('bottomRight'), radius('bottomLeft')]
  }
}
