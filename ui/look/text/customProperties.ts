/** Returns the index of the parenthesis that closes the one before `start`, or the text's length without one. */
function closingParenthesis(text: string, start: number) {
  let depth = 1
  for (let at = start; at < text.length; at++) {
    if (text[at] === '(') depth++
    else if (text[at] === ')' && --depth === 0) return at
  }
  return text.length
}

/** Creates a function that replaces each `var()` with its value on the body. Values are read once and cached. */
export function createVarResolver() {
  const body = getComputedStyle(document.body)
  const found = new Map<string, string>()
  const read = (name: string) => body.getPropertyValue(name).trim()

  function lookUp(name: string) {
    let value = found.get(name)
    if (value === undefined) found.set(name, (value = read(name)))
    return value
  }
  function resolve(text: string): string {
    let start = text.indexOf('var(')
    if (start < 0) return text
    let resolved = ''
    let copied = 0
    while (start >= 0) {
      const end = closingParenthesis(text, start + 4)
      const inside = text.slice(start + 4, end)
      const comma = inside.indexOf(',')
      const name = (comma < 0 ? inside : inside.slice(0, comma)).trim()
      const fallback = comma < 0 ? '' : inside.slice(comma + 1).trim()
      resolved += text.slice(copied, start) + resolve(lookUp(name) || fallback)
      copied = end + 1
      start = text.indexOf('var(', copied)
    }
    return resolved + text.slice(copied)
  }
  /** Whether all cached values are still up to date. */
  const isCurrent = () => [...found].every(([name, value]) => read(name) === value)
  return Object.assign(resolve, { isCurrent })
}
