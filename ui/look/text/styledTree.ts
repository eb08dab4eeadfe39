import { cascadeOf, type ResolvedElement } from './cascade.ts'
import { directionOfElement } from './elementDirection.ts'
import { hasRightToLeftLetter } from './scripts.ts'
import { isInlineTag } from './tagDefaults.ts'
import type { StyledNode, TextStyle } from './types.ts'

/** Returns the marker of a list item, which ignores the style and the start number of the list. */
function listMarkerText(element: Element) {
  if (element.localName !== 'li') return
  const list = element.parentElement
  if (!list || list.localName === 'ul') return '•'
  if (list.localName !== 'ol') return
  let position = 1
  for (let other = element.previousElementSibling; other; other = other.previousElementSibling)
    if (other.localName === 'li') position++
  return `${position}.`
}

const isBlank = (text: string) => !/[\S\u00a0]/.test(text)
const isInline = (node: Node) =>
  node.nodeType === Node.TEXT_NODE || (node.nodeType === Node.ELEMENT_NODE && isInlineTag((node as Element).localName))

/** Whether a text isn't rendered, like whitespace between blocks and line feeds that only format the source. */
function isCollapsedWhitespace(text: Text, whiteSpace: string) {
  if (!isBlank(text.data)) return false
  if (!text.data) return true
  if (whiteSpace.startsWith('pre')) return false
  const { previousSibling: previous, nextSibling: next } = text
  return text.data.includes('\n') || (!!previous && !!next && !isInline(previous) && !isInline(next))
}

const textNode = (textContent: string, style: TextStyle): StyledNode => ({
  tagName: '#text',
  style,
  children: [],
  textContent,
})

/**
 * Computes the style of each element. Equal elements share a style, and texts have that of their element. A tree that
 * `isRelative` contains percentages and is valid only for this width. `cleanup` removes the fonts of the style sheet
 * from the document.
 */
export function buildStyledTree(fragment: DocumentFragment, css: string, width: number) {
  const cascade = cascadeOf(css)
  cascade.refresh()
  let isRelative = false

  function convert(child: Node, parent: ResolvedElement): StyledNode | null {
    if (child.nodeType === Node.TEXT_NODE)
      return isCollapsedWhitespace(child as Text, parent.style.whiteSpace)
        ? null
        : textNode((child as Text).data, parent.style)
    if (child.nodeType !== Node.ELEMENT_NODE) return null
    const element = child as Element
    if (element.localName === 'style' || element.localName === 'script') return null
    return element.localName === 'br' ? textNode('\n', parent.style) : styled(element, parent)
  }
  function styled(element: Element, parent: ResolvedElement | null): StyledNode {
    const direction = isMixed ? directionOfElement(element) : element.getAttribute('dir')
    const resolved = cascade.resolveElement(element, parent, width, direction ?? '')
    isRelative ||= resolved.isRelative
    const children: StyledNode[] = []
    for (let child = element.firstChild; child; child = child.nextSibling) {
      const node = convert(child, resolved)
      if (node) children.push(node)
    }
    const listMarker = listMarkerText(element)
    return { tagName: resolved.tagName, style: resolved.style, children, ...(listMarker && { listMarker }) }
  }
  const root = fragment.ownerDocument.createElement('div')
  root.append(fragment)
  const isMixed = hasRightToLeftLetter(root.textContent)
  const tree = styled(root, null)

  let fonts: HTMLStyleElement | undefined
  if (cascade.fontFaceRules.length) {
    fonts = document.createElement('style')
    fonts.textContent = cascade.fontFaceRules.join('\n')
    document.head.append(fonts)
  }
  return { tree, isRelative, cleanup: () => fonts?.remove() }
}
