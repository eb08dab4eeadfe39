import type { InputState } from '../../values/inputState.ts'
import { InputKind } from '../../values/kinds.ts'
import { FONT } from './measures.ts'

type TextFieldState = Extract<InputState, { selectionStart: number | null }>

/** Returns the text that the user has entered in the field. */
export const fieldText = (state: TextFieldState) =>
  state.kind === InputKind.Number ? (state.typed ?? String(state.value)) : state.text

/** Returns the caret's index: the end of the selection that moves with the arrow keys. */
export const caretOf = ({ selectionStart, selectionEnd, selectionDirection }: TextFieldState) =>
  (selectionDirection === 'backward' ? selectionStart : selectionEnd) ?? 0

/** Whether the field shows a caret or a selection. */
export const isActive = ({ isFocused, disabled }: TextFieldState) => isFocused && !disabled

export function setInputFont(context: CanvasRenderingContext2D) {
  context.font = FONT
}

/** Whether the index is inside a surrogate pair, such as an emoji. */
export const isWithinCharacter = (text: string, index: number) =>
  index > 0 && /^[\uD800-\uDBFF][\uDC00-\uDFFF]/.test(text.slice(index - 1, index + 1))

/** Whether the index is between two Arabic letters, whose shapes depend on each other. */
const isBetweenJoined = (text: string, index: number) => /^[\u0600-\u08ff]{2}/.test(text.slice(index - 1, index + 1))
/** Zero-width joiner. Gives the next letter the shape that it has within a word. */
const JOINER = '\u200d'

/** Returns the width of the text before the index, in pixels. */
export function widthBefore(context: CanvasRenderingContext2D, text: string, index: number) {
  const widthOf = (part: string) => context.measureText(part).width
  if (index > 0 && isBetweenJoined(text, index)) return widthOf(text) - widthOf(JOINER + text.slice(index))
  return widthOf(text.slice(0, isWithinCharacter(text, index) ? index + 1 : index))
}

/** Returns the caret index for a click: before a character if its left half was hit, otherwise after it. */
export function characterIndexAtX(context: CanvasRenderingContext2D, text: string, x: number) {
  let [least, most] = [0, text.length]
  while (least < most) {
    const index = (least + most) >> 1
    if (x < (widthBefore(context, text, index) + widthBefore(context, text, index + 1)) / 2) most = index
    else least = index + 1
  }
  return isWithinCharacter(text, least) ? least + 1 : least
}
