import { ColorUtil } from '#ui/kit/base/colorUtil.ts'
import type { SceneNode } from '../sceneNode.ts'
import type { Theming, View } from '../view.ts'
import { FIELD_RADIUS, LINE_HEIGHT, PADDING } from './measures.ts'

export interface InputPaintOptions extends Theming {
  pixelRatio: number
}
/**
 * Returns the paint options of inputs. Inputs are white in both themes, so black replaces accent colors with too little
 * contrast.
 */
export const inputPaintOptions = ({ accentColor, darkMode }: Theming, { pixelRatio }: View): InputPaintOptions => ({
  accentColor: ColorUtil.hasBadContrast(accentColor, 'white', 'decorative') ? 'rgb(0, 0, 0)' : accentColor,
  darkMode,
  pixelRatio,
})
interface Condition {
  disabled?: boolean
  isFocused: boolean
}

export const selectionColor = ({ accentColor }: Theming) => ColorUtil.toRGB(accentColor, 0.25)

/** Returns the height of the rows and their padding, limited to the height of the content box. */
export const inputFieldHeight = (node: SceneNode, rows = 1) =>
  Math.min(node.lastContentHeight, 2 * PADDING + rows * LINE_HEIGHT)

export function framePath(node: SceneNode, rows = 1, radii: number | number[] = FIELD_RADIUS) {
  const path = new Path2D()
  path.roundRect(0, 0, node.lastContentWidth, inputFieldHeight(node, rows), radii)
  return path
}

/** Paints the frame, and clips everything painted afterwards to it. */
export function paintInputFrame(
  context: CanvasRenderingContext2D,
  path: Path2D,
  { disabled, isFocused }: Condition,
  { accentColor, pixelRatio }: InputPaintOptions,
) {
  context.fillStyle = disabled ? 'rgb(240, 240, 240)' : 'rgb(255, 255, 255)'
  context.strokeStyle = disabled ? 'rgb(180, 180, 180)' : isFocused ? accentColor : 'rgb(0, 0, 0)'
  context.lineWidth = (isFocused ? 2 : 1) * pixelRatio
  context.stroke(path)
  context.clip(path)
  context.fill(path)
}
