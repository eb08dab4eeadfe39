import { type Direction, directionOf } from './direction.ts'

/** What has a bullet or a bar at its side reads as its first line does, whatever is in others of them within it. */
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

/** From which side an element is read, as in the editor; empty for one that reads as what is around it. */
export function directionOfElement(element: Element) {
  const given = element.getAttribute('dir')
  if (given && given !== 'auto') return given
  return given || READ_BY_LETTER.has(element.localName) ? (firstDirection(element) ?? 'ltr') : ''
}
