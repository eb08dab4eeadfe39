/** Where the parenthesis closes that is open before `start`; the end of the text when it never does. */
function closingParenthesis(text: string, start: number) {
  let depth = 1
  for (let at = start; at < text.length; at++) {
    if (text[at] === '(') depth++
    else if (text[at] === ')' && --depth === 0) return at
  }
  return text.length
}

/** Replaces each `var()` in a text by what the page's body says, which is asked once for each name. */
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
  /** Whether all that was found is still what the page says. */
  const isCurrent = () => [...found].every(([name, value]) => read(name) === value)
  return Object.assign(resolve, { isCurrent })
}
