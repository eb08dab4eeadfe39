import type { SceneNode } from '../sceneNode.ts'
import type { Theming } from '../view.ts'

const SHORTEST_THUMB = 20

interface ScrollbarPaths {
  horizontalThumb: Path2D | null
  horizontalTrack: Path2D | null
  verticalThumb: Path2D | null
  verticalTrack: Path2D | null
}

/** Returns the position of the thumb on its track, and its length. */
export function thumbOf(track: number, content: number, total: number, scroll: number) {
  const length = Math.min(Math.max(SHORTEST_THUMB, (track * content) / total), track)
  const hidden = total - content
  return { start: hidden > 0 ? (scroll / hidden) * (track - length) : 0, length }
}

/**
 * Returns the scrollbars in the box's local space. They fill the space between the scrollport and the edges of the box,
 * even if it is small.
 */
export function scrollbarPathsOf(node: SceneNode): ScrollbarPaths {
  const { lastWidth, lastHeight, scrollport, hasVerticalScroll, hasHorizontalScroll } = node
  const { width, height } = scrollport
  const paths: ScrollbarPaths = {
    horizontalThumb: null,
    horizontalTrack: null,
    verticalThumb: null,
    verticalTrack: null,
  }
  if (hasVerticalScroll) {
    const thumb = thumbOf(height, node.lastContentHeight, node.totalChildrenHeight, node.scrollY)
    paths.verticalTrack = rectangle(width, 0, lastWidth - width, height)
    paths.verticalThumb = rectangle(width + 1, thumb.start + 1, lastWidth - width - 2, thumb.length - 2, 5)
  }
  if (hasHorizontalScroll) {
    const thumb = thumbOf(width, node.lastContentWidth, node.totalChildrenWidth, node.scrollX)
    paths.horizontalTrack = rectangle(0, height, width, lastHeight - height)
    paths.horizontalThumb = rectangle(thumb.start + 1, height + 1, thumb.length - 2, lastHeight - height - 2, 5)
  }
  return paths
}
function rectangle(x: number, y: number, width: number, height: number, radius = 0) {
  const path = new Path2D()
  if (width > 0 && height > 0) path.roundRect(x, y, width, height, radius)
  return path
}

/** Draws the scrollbars. The context must be in the box's local space. */
export function drawScrollbars(context: CanvasRenderingContext2D, node: SceneNode, { darkMode }: Theming) {
  const { horizontalThumb, horizontalTrack, verticalThumb, verticalTrack } = scrollbarPathsOf(node)
  const shade = darkMode ? '255, 255, 255' : '0, 0, 0'
  const fill = (path: Path2D | null, alpha: number) => {
    if (!path) return
    context.fillStyle = `rgba(${shade}, ${alpha})`
    context.fill(path)
  }
  for (const track of [verticalTrack, horizontalTrack]) fill(track, 0.08)
  for (const thumb of [verticalThumb, horizontalThumb]) fill(thumb, 0.35)
}
