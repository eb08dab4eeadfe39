import { clamp } from '@vueuse/core'

interface Bounds {
  min?: number
  max?: number
  step: number
}

/** Parses a typed number and limits it to the bounds. Invalid text counts as 0. */
export function readNumber(text: string, { min = -Infinity, max = Infinity, step }: Bounds) {
  const typed = Number(text)
  // Larger numbers would lose digits, and be written with an exponent.
  const value = clamp(
    Number.isFinite(typed) ? typed : 0,
    Math.max(min, Number.MIN_SAFE_INTEGER),
    Math.min(max, Number.MAX_SAFE_INTEGER),
  )
  return (Number.isInteger(step) ? Math.round(value) : value) + 0
}

/** Whether a text is a number or the start of one. */
export const isPartialNumber = (text: string) => /^-?\d*\.?\d*$/.test(text)

/** Whether a typed text needs no correction yet. Above the maximum, further digits can't make it valid. */
export function isAcceptableInput(text: string, { max = Infinity }: Bounds) {
  const isTooLarge = !text.startsWith('-') && Number(text) > Math.min(max, Number.MAX_SAFE_INTEGER)
  return isPartialNumber(text) && text !== '' && !isTooLarge
}

/** Returns the text that a field will have after this input. */
export function textAfterInput({ data, target }: InputEvent) {
  const { value, selectionStart, selectionEnd } = target as HTMLInputElement
  return value.slice(0, selectionStart!) + data + value.slice(selectionEnd!)
}

/** Replaces a typed comma with a decimal point that can be undone. Returns whether the input had a comma. */
export function insertCommaAsPoint(event: InputEvent) {
  if (!event.data?.includes(',') || event.isComposing) return false
  event.preventDefault()
  // The browser sends no `beforeinput` event for inserted text, so it is checked here.
  if (isPartialNumber(textAfterInput(event).replace(',', '.')))
    document.execCommand('insertText', false, event.data.replace(',', '.'))
  return true
}
