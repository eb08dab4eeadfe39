import { clamp } from '@vueuse/core'

interface Bounds {
  min?: number
  max?: number
  step: number
}

/** The number that a typed text stands for. What is no number counts as 0. */
export function readNumber(text: string, { min = -Infinity, max = Infinity, step }: Bounds) {
  const typed = Number(text)
  // Beyond the safe integers, digits would be lost, and the text would turn into one with an exponent.
  const value = clamp(
    Number.isFinite(typed) ? typed : 0,
    Math.max(min, Number.MIN_SAFE_INTEGER),
    Math.min(max, Number.MAX_SAFE_INTEGER),
  )
  return (Number.isInteger(step) ? Math.round(value) : value) + 0
}

/** Whether a text is a number or can become one at the next key. */
export const isNumberBegun = (text: string) => /^-?\d*\.?\d*$/.test(text)

/** Whether a typed text can be left alone. Above the maximum, no key would make it valid again. */
export function mayStand(text: string, { max = Infinity }: Bounds) {
  const isTooLarge = !text.startsWith('-') && Number(text) > Math.min(max, Number.MAX_SAFE_INTEGER)
  return isNumberBegun(text) && text !== '' && !isTooLarge
}

/** What a text box holds once this has come in. */
export function textAfter({ data, target }: InputEvent) {
  const { value, selectionStart, selectionEnd } = target as HTMLInputElement
  return value.slice(0, selectionStart!) + data + value.slice(selectionEnd!)
}

/** Writes a point where a comma is about to come in, as its key would: that can be undone. */
export function takeCommaAsPoint(event: InputEvent) {
  if (!event.data?.includes(',') || event.isComposing) return false
  event.preventDefault()
  // The browser asks nobody about a text that comes in this way.
  if (isNumberBegun(textAfter(event).replace(',', '.')))
    document.execCommand('insertText', false, event.data.replace(',', '.'))
  return true
}
