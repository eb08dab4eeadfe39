import type { ToggleInputState } from '../../values/inputState.ts'
import type { SceneNode } from '../sceneNode.ts'
import { withNodeContentTransform } from './contentSpace.ts'
import type { InputPaintOptions } from './inputFrame.ts'

export const TOGGLE_WIDTH = 48
export const TOGGLE_HEIGHT = 24

function roundedPath(x: number, y: number, width: number, height: number) {
  const path = new Path2D()
  path.roundRect(x, y, width, height, height / 2)
  return path
}
export const togglePath = () => roundedPath(0, 0, TOGGLE_WIDTH, TOGGLE_HEIGHT)

export function drawToggleInput(
  context: CanvasRenderingContext2D,
  node: SceneNode,
  { isFocused, value }: ToggleInputState,
  { accentColor, pixelRatio }: InputPaintOptions,
) {
  withNodeContentTransform(context, node, () => {
    const track = togglePath()
    // Without an outline, a toggle that is off would be invisible on a new box.
    context.strokeStyle = 'rgb(0, 0, 0)'
    context.lineWidth = pixelRatio
    context.stroke(track)
    context.fillStyle = value ? accentColor : 'rgb(128, 128, 128)'
    context.fill(track)
    if (isFocused) {
      context.strokeStyle = accentColor
      context.lineWidth = 2
      context.stroke(roundedPath(-3, -3, TOGGLE_WIDTH + 6, TOGGLE_HEIGHT + 6))
    }
    context.fillStyle = 'rgb(255, 255, 255)'
    context.fill(roundedPath(value ? 26 : 2, 2, 20, 20))
  })
}
