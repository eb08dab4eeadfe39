import { type Area, intersection, union } from './area.ts'
import { paint, type PaintOptions } from './paint.ts'
import { paintedAreaOf } from './paintedArea.ts'
import type { SceneNode } from './sceneNode.ts'
import type { View } from './view.ts'

/** Paints a look on a canvas, and repaints only the area that changed. */
export class Picture {
  private areas = new Map<SceneNode, Area>()
  private paintedWith: unknown[] = []
  private draggingNode: SceneNode | undefined

  /** Paints what changed, or everything if the canvas no longer shows what was painted last (`isStale`). */
  paint(context: CanvasRenderingContext2D, view: View, options: PaintOptions, isStale = false) {
    const { graph, theming, draggingNodeId } = options
    const changed = this.findChangedArea(graph.nodeMap, graph.nodeMap.get(draggingNodeId ?? ''))
    const { width, height } = context.canvas
    const paintedWith = [width, height, view.pixelRatio, ...view.camera, theming.accentColor, theming.darkMode]
    const isSameView = !isStale && paintedWith.every((value, index) => value === this.paintedWith[index])
    // If painting fails, the next call repaints everything.
    this.paintedWith = []

    const whole = { left: 0, top: 0, right: width, bottom: height }
    const clip = isSameView ? changed && wholePixels(intersection(changed, whole)) : whole
    if (clip && clip.left < clip.right && clip.top < clip.bottom) paintPart(context, view, { ...options, clip })
    this.paintedWith = paintedWith
  }

  /** Returns the area of all boxes that were changed, added or removed. */
  private findChangedArea(nodes: ReadonlyMap<string, SceneNode>, dragging: SceneNode | undefined) {
    let changed: Area | null = null
    const add = (area: Area | undefined) => {
      if (area) changed = union(changed, area)
    }
    for (const node of nodes.values()) {
      const [last, area] = [this.areas.get(node), paintedAreaOf(node)]
      if (last === area) continue
      add(last)
      add(area)
      this.areas.set(node, area)
    }
    if (this.areas.size > nodes.size)
      for (const [node, area] of this.areas)
        if (nodes.get(node.nodeId) !== node) {
          add(area)
          this.areas.delete(node)
        }
    if (this.draggingNode !== dragging)
      for (const node of [this.draggingNode, dragging]) add(node && this.areas.get(node))
    this.draggingNode = dragging
    return changed as Area | null
  }
}

function paintPart(context: CanvasRenderingContext2D, view: View, options: PaintOptions & { clip: Area }) {
  const { left, top, right, bottom } = options.clip
  const root = options.graph.nodeMap.get(options.graph.root ?? '')
  context.save()
  try {
    context.resetTransform()
    context.beginPath()
    context.rect(left, top, right - left, bottom - top)
    context.clip()
    context.clearRect(left, top, right - left, bottom - top)
    if (root) paint(context, root, view, options)
  } finally {
    context.restore()
  }
}

const wholePixels = ({ left, top, right, bottom }: Area): Area => ({
  left: Math.floor(left),
  top: Math.floor(top),
  right: Math.ceil(right),
  bottom: Math.ceil(bottom),
})
