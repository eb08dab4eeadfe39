import { pointerCoordinate } from '../values/coordinates.ts'
import type { Rendering } from './context.ts'
import type { Manipulation, ManipulationSurface } from './tools.ts'

/**
 * Adds a box to the one under the pointer on each click. The second click of a double click is ignored, since it would
 * hide a second box in the new one.
 */
export function useCreateTool({ addNode }: Rendering, { hitAt }: ManipulationSurface): Manipulation {
  return {
    click(event) {
      const hit = hitAt(event)
      if (hit && event.detail < 2) addNode(hit.node.nodeId, pointerCoordinate(event))
      return !!hit
    },
  }
}
