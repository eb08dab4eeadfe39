/** Returns the number at the start of a text, or 0 without one. */
const leadingNumber = (text: string) => Number.parseFloat(text) || 0

/** Converts a CSS length to pixels. "rem" is treated like "em", since the engine has no root font size. */
export function resolveLength(value: string | undefined, fontSize: number, reference: number) {
  if (!value) return 0
  const text = value.trim()
  if (text.endsWith('em')) return leadingNumber(text) * fontSize
  if (text.endsWith('%')) return (leadingNumber(text) / 100) * reference
  return leadingNumber(text)
}

export function parseFontWeight(value: string) {
  const text = value.trim()
  if (text === 'bold') return 700
  return Number.parseInt(text, 10) || 400
}
