import type { InputState } from '../../values/inputState.ts'
import { InputKind } from '../../values/kinds.ts'
import { FONT } from './measures.ts'

type Selecting = Extract<InputState, { selectionStart: number | null }>

/** What stands in the field. */
export const writtenIn = (state: Selecting) =>
  state.kind === InputKind.Number ? (state.typed ?? String(state.value)) : state.text

/** Which end of the selection moves with the keys. */
export const caretOf = ({ selectionStart, selectionEnd, selectionDirection }: Selecting) =>
  (selectionDirection === 'backward' ? selectionStart : selectionEnd) ?? 0

/** Whether it shows a caret or a selection. */
export const isActive = ({ isFocused, disabled }: Selecting) => isFocused && !disabled

export function setInputFont(context: CanvasRenderingContext2D) {
  context.font = FONT
}

/** An emoji takes two places in a text, and nothing can stand between them. */
export const isWithinCharacter = (text: string, index: number) =>
  index > 0 && /^[\uD800-\uDBFF][\uDC00-\uDFFF]/.test(text.slice(index - 1, index + 1))

/** Between two Arabic letters, whose forms depend on each other. */
const isBetweenJoined = (text: string, index: number) => /^[\u0600-\u08ff]{2}/.test(text.slice(index - 1, index + 1))
/** Gives the letter behind it the form that it has within a word. */
const JOINER = '\u200d'

/** How far the text reaches before this place in it. */
export function widthBefore(context: CanvasRenderingContext2D, text: string, index: number) {
  const widthOf = (part: string) => context.measureText(part).width
  if (index > 0 && isBetweenJoined(text, index)) return widthOf(text) - widthOf(JOINER + text.slice(index))
  return widthOf(text.slice(0, isWithinCharacter(text, index) ? index + 1 : index))
}

/** Where the caret goes for a click: before a character whose left half was hit, or behind it. */
export function characterIndexAtX(context: CanvasRenderingContext2D, text: string, x: number) {
  let [least, most] = [0, text.length]
  while (least < most) {
    const index = (least + most) >> 1
    if (x < (widthBefore(context, text, index) + widthBefore(context, text, index + 1)) / 2) most = index
    else least = index + 1
  }
  return isWithinCharacter(text, least) ? least + 1 : least
}
