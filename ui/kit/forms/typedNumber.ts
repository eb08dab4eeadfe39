import { clamp } from '@vueuse/core'

interface Bounds {
  min?: number
  max?: number
  step: number
}

/** The number that a typed text stands for. What is no number counts as 0. */
export function readNumber(text: string, { min = -Infinity, max = Infinity, step }: Bounds) {
  const typed = Number(text)
  const value = clamp(Number.isFinite(typed) ? typed : 0, min, max)
  return (Number.isInteger(step) ? Math.round(value) : value) + 0
}

/** The number's text, with the point and the zeros after it that may become a fraction at the next key. */
export function standingText(typed: string, value: number) {
  const whole = typed.startsWith('.') ? `0${typed}` : typed
  const text = String(value)
  const rest = whole.slice(text.length)
  const mayGrow = text.includes('.') ? /^0+$/ : /^\.0*$/
  return whole.startsWith(text) && mayGrow.test(rest) ? whole : text
}
