import { pointerCoordinate } from '../values/coordinates.ts'
import type { Rendering } from './context.ts'
import type { Manipulation, ManipulationSurface } from './tools.ts'

/** A click puts a new box into the one under the pointer; a double one doesn't hide a second box in the first. */
export function useCreateTool({ addNode }: Rendering, { hitAt }: ManipulationSurface): Manipulation {
  return {
    click(event) {
      const hit = hitAt(event)
      if (hit && event.detail < 2) addNode(hit.node.nodeId, pointerCoordinate(event))
      return !!hit
    },
  }
}
