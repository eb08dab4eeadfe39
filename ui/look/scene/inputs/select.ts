import { findOptionIndex, optionsOf, type SelectInputState } from '../../values/inputState.ts'
import { InputKind } from '../../values/kinds.ts'
import type { SceneGraph } from '../sceneGraph.ts'
import type { SceneNode } from '../sceneNode.ts'
import { setInputFont } from './characters.ts'
import { withNodeContentTransform } from './contentSpace.ts'
import { framePath, type InputPaintOptions, inputFieldHeight, paintInputFrame, selectionColor } from './inputFrame.ts'
import { FIELD_RADIUS, OPTION_HEIGHT, PADDING } from './measures.ts'
import { drawInputText } from './textLine.ts'
import { MeasuredLine } from './measuredLine.ts'

/** Width of the arrow and the gap before it, in pixels. */
const ARROW_ROOM = 16

/** Hit areas of a select. */
export interface SelectPaths {
  /** Null while the list is closed. */
  listPath: Path2D | null
  /** Hit areas of the options, each with the option's text. */
  optionPaths: Map<Path2D, string>
  triggerPath: Path2D
}
interface Row {
  text: string
  kind: 'option' | 'grouped' | 'label'
}

export const rowsOf = ({ options }: SelectInputState) =>
  options.flatMap((option): Row[] =>
    typeof option === 'string'
      ? [{ text: option, kind: 'option' }]
      : [{ text: option.label, kind: 'label' }, ...option.options.map(text => ({ text, kind: 'grouped' as const }))],
  )

const isOpenSelect = (node: SceneNode): node is SceneNode & { inputState: SelectInputState } =>
  node.inputState?.kind === InputKind.Select && node.inputState.open

/** Returns the open selects. Their lists are painted above all boxes, and no parent clips them. */
export const openSelectsOf = ({ nodeMap }: SceneGraph) => [...nodeMap.values()].filter(isOpenSelect)

const triggerPathOf = (node: SceneNode, { open }: SelectInputState) =>
  framePath(node, 1, open ? [FIELD_RADIUS, FIELD_RADIUS, 0, 0] : FIELD_RADIUS)

/** Returns the outline of the open list, in coordinates of the content box. */
export function listPathOf(node: SceneNode, state: SelectInputState) {
  const path = new Path2D()
  const height = rowsOf(state).length * OPTION_HEIGHT
  path.roundRect(0, inputFieldHeight(node), node.lastContentWidth, height, [0, 0, FIELD_RADIUS, FIELD_RADIUS])
  return path
}

export function selectPathsOf(node: SceneNode, state: SelectInputState): SelectPaths {
  const optionPaths = new Map<Path2D, string>()
  const top = inputFieldHeight(node)
  for (const [index, { text, kind }] of (state.open ? rowsOf(state) : []).entries()) {
    if (kind === 'label') continue
    const path = new Path2D()
    path.rect(0, top + index * OPTION_HEIGHT, node.lastContentWidth, OPTION_HEIGHT)
    optionPaths.set(path, text)
  }
  const listPath = state.open ? listPathOf(node, state) : null
  return { listPath, optionPaths, triggerPath: triggerPathOf(node, state) }
}

export function drawSelectInput(
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: SelectInputState,
  options: InputPaintOptions,
) {
  withNodeContentTransform(context, node, () => {
    context.save()
    paintInputFrame(context, triggerPathOf(node, state), state, options)
    drawInputText(context, node, { ...state, text: state.value }, node.lastContentWidth - 2 * PADDING - ARROW_ROOM)
    context.fillStyle = state.disabled ? 'rgb(180, 180, 180)' : 'rgb(0, 0, 0)'
    context.fill(arrowOf(node, state))
    context.restore()
  })
}

/** Returns the arrow, which points right, or down if the list is open. */
function arrowOf(node: SceneNode, { open }: SelectInputState) {
  const [right, middle] = [node.lastContentWidth - PADDING, inputFieldHeight(node) / 2]
  return new Path2D(open ? `M${right - 12} ${middle - 4}h12l-6 8z` : `M${right - 8} ${middle - 6}l8 6l-8 6z`)
}

/** Draws an open list. This is separate from its select, since lists are painted after all boxes. */
export const drawOpenList = (
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: SelectInputState,
  options: InputPaintOptions,
) => withNodeContentTransform(context, node, () => drawOptions(context, node, state, options))

function drawOptions(
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: SelectInputState,
  options: InputPaintOptions,
) {
  const rows = rowsOf(state)
  const [top, width] = [inputFieldHeight(node), node.lastContentWidth]
  const list = listPathOf(node, state)
  context.strokeStyle = 'rgb(0, 0, 0)'
  context.fillStyle = 'rgb(255, 255, 255)'
  context.lineWidth = options.pixelRatio
  context.stroke(list)
  context.fill(list)
  context.clip(list)
  setInputFont(context)
  context.textBaseline = 'middle'
  const targeted = rows.filter(({ kind }) => kind !== 'label')[
    findOptionIndex(optionsOf(state), state.targetedOption, state.targetedIndex)
  ]
  for (const [index, row] of rows.entries()) {
    const { text, kind } = row
    const y = top + index * OPTION_HEIGHT
    if (row === targeted) {
      context.fillStyle = selectionColor(options)
      context.fillRect(0, y, width, OPTION_HEIGHT)
    }
    context.fillStyle = kind === 'label' ? 'rgba(0, 0, 0, 0.5)' : 'black'
    const indent = kind === 'grouped' ? 3 * PADDING : PADDING
    const line = new MeasuredLine(context, text)
    line.draw(indent + line.leftIn(width - 2 * indent), y + OPTION_HEIGHT / 2)
  }
}
