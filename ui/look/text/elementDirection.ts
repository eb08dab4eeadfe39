import { type Direction, directionOf } from './direction.ts'

/**
 * Elements with a bullet or bar at their side. Their direction is that of their first line, without nested elements of
 * this kind.
 */
const SIDED = ['li', 'blockquote']
const READ_BY_LETTER: ReadonlySet<string> = new Set([...SIDED, 'p', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'summary'])

function firstDirection({ childNodes }: Node): Direction | null {
  for (const child of childNodes) {
    if (SIDED.includes((child as Element).localName)) continue
    const found = child.nodeType === Node.TEXT_NODE ? directionOf((child as Text).data) : firstDirection(child)
    if (found) return found
  }
  return null
}

/** Returns the direction of an element, as in the text editor, or an empty string if the direction is inherited. */
export function directionOfElement(element: Element) {
  const given = element.getAttribute('dir')
  if (given && given !== 'auto') return given
  return given || READ_BY_LETTER.has(element.localName) ? (firstDirection(element) ?? 'ltr') : ''
}
