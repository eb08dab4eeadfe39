import type { VirtualElement } from '@floating-ui/vue'
import { type MaybeRefOrGetter, shallowRef, toValue, watch } from 'vue'
import type { SceneNode } from '../../scene/sceneNode.ts'
import { transform } from '../../values/matrix.ts'
import { injectRenderingContext } from '../context.ts'

/** Returns the bounding rectangle of a box on the screen. */
function boundsOnScreen({ worldMatrix, lastWidth, lastHeight }: SceneNode, canvas: HTMLCanvasElement) {
  const corners = [0, lastWidth].flatMap(x => [0, lastHeight].map(y => transform(worldMatrix, { x, y })))
  const [xs, ys] = [corners.map(({ x }) => x / devicePixelRatio), corners.map(({ y }) => y / devicePixelRatio)]
  const [left, top] = [Math.min(...xs), Math.min(...ys)]
  const { x, y } = canvas.getBoundingClientRect()
  return new DOMRect(x + left, y + top, Math.max(...xs) - left, Math.max(...ys) - top)
}
const EDGES = ['left', 'top', 'right', 'bottom'] as const

/** Returns the anchor for elements that float next to a box. It changes only when the position of the box changes. */
export function useNodeAnchor(node: MaybeRefOrGetter<SceneNode | null>) {
  const { canvas, drawnFrames } = injectRenderingContext()
  const anchor = shallowRef<VirtualElement | null>(null)
  watch(
    [() => toValue(node), canvas, drawnFrames],
    ([box, scene]) => {
      if (!box || !scene) {
        anchor.value = null
        return
      }
      const bounds = boundsOnScreen(box, scene)
      const known = anchor.value?.getBoundingClientRect()
      if (known && EDGES.every(edge => known[edge] === bounds[edge])) return
      anchor.value = { getBoundingClientRect: () => bounds, contextElement: scene }
    },
    { immediate: true },
  )
  return { anchor }
}
