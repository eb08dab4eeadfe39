import { emojiText } from '../emoji/emojiText.ts'
import { chosenStyleAttributes } from '../schema/chosenStyleAttributes.ts'

/** Elements that are copied. All others are replaced by their content. */
const KEPT = new Set('a blockquote br code em h1 h2 h3 h4 h5 h6 li ol p pre s strong sub sup u ul'.split(' '))
/** Tags that the editor can parse, keyed by the class of our own elements. */
const TAGS = { spoiler: 'spoiler', 'de-details': 'details', 'de-details-summary': 'summary' }
const ATTRIBUTES = [
  ...['href', 'src', 'data-type', 'data-id', 'data-emoji-id', 'data-emoji-name', 'data-group-id', 'data-uuid'],
  ...Object.keys(chosenStyleAttributes({})),
]

const isInline = ({ display }: CSSStyleDeclaration) => display.startsWith('inline') || display === 'contents'

/**
 * Returns a copy of an element without its content. The copy keeps the element's own format, but no styles of the page.
 */
function bareCopy(element: HTMLElement, shown: CSSStyleDeclaration) {
  const tag = Object.entries(TAGS).find(([name]) => element.classList.contains(name))?.[1]
  if (tag) return document.createElement(tag)
  const { localName, style } = element
  const isStyled = localName === 'span' && Boolean(style.color || style.backgroundColor || style.fontFamily)
  const attributes = ATTRIBUTES.filter(name => element.hasAttribute(name))
  if (!isStyled && !attributes.length && !KEPT.has(localName))
    return isInline(shown) ? document.createDocumentFragment() : document.createElement('div')
  const copy = document.createElement(localName)
  for (const name of attributes) copy.setAttribute(name, element.getAttribute(name)!)
  if (isStyled) copy.style.cssText = style.cssText
  return copy
}

/** Collects text in lines, which blocks and line breaks separate. */
class Lines {
  private readonly lines: string[] = []
  private isOpen = false
  write(text: string) {
    if (!this.isOpen) this.lines.push('')
    this.isOpen = true
    this.lines[this.lines.length - 1] += text
  }
  end() {
    this.isOpen = false
  }
  break() {
    if (!this.isOpen) this.lines.push('')
    this.end()
  }
  toString() {
    return this.lines.join('\n')
  }
}

function copyText(text: Text, range: Range) {
  const from = text === range.startContainer ? range.startOffset : 0
  return text.data.slice(from, text === range.endContainer ? range.endOffset : undefined)
}
/**
 * Returns the text for an emoji or a mention, whose elements contain pictures and extra spaces, or null for other
 * elements.
 */
function nameOf({ dataset, textContent }: HTMLElement) {
  if (dataset.emojiId) return emojiText(Number(dataset.emojiId))
  return dataset.type === 'mention' ? textContent.trim() : null
}
/**
 * Whether an element belongs to the page and not to a text, such as profile pictures and editors. The content of a
 * closed toggle list is part of its text. `webkitUserSelect` works in all browsers, while WebKit doesn't support
 * `userSelect`.
 */
const isPagePart = (element: HTMLElement, { display, webkitUserSelect }: CSSStyleDeclaration) =>
  (display === 'none' && !element.matches('.de-details-content')) ||
  webkitUserSelect === 'none' ||
  element.isContentEditable ||
  element.matches('img:not(.m-image-component__image)')

/** Copies an element with its selected content. Omits it if the selection only touches its edge. */
function copyElement(target: Node, element: HTMLElement, range: Range, lines: Lines) {
  const shown = getComputedStyle(element)
  const copy = bareCopy(element, shown)
  const name = nameOf(element)
  if (name !== null) {
    copy.textContent = name
    lines.write(name)
  } else if (isPagePart(element, shown)) return
  else if (element.localName === 'br') lines.break()
  else if (element.localName !== 'img') {
    if (!isInline(shown)) lines.end()
    for (const child of element.childNodes) copyNode(copy, child, range, lines)
    if (!isInline(shown)) lines.end()
    if (!copy.hasChildNodes()) return
  }
  target.appendChild(copy)
}

function copyNode(target: Node, node: Node, range: Range, lines: Lines) {
  if (!range.intersectsNode(node)) return
  if (node instanceof HTMLElement) return copyElement(target, node, range, lines)
  const text = node instanceof Text ? copyText(node, range) : ''
  if (!text) return
  lines.write(text)
  target.appendChild(new Text(text))
}

/**
 * Returns the outermost format around a node or, in code, the code block, so that a selection within it keeps its
 * format.
 */
function outermostFormat(node: Node) {
  let outermost = node
  for (let up = node.parentElement; up && isInline(getComputedStyle(up)); up = up.parentElement) outermost = up
  return outermost.parentElement?.closest('pre') ?? outermost
}

/** Matches spaces that a page would collapse or not show. */
const COLLAPSIBLE_SPACES = /^ |\t| {2}| $/m

/**
 * Copies the selection in read-only texts. The browser itself would omit emojis, lose the IDs of mentions, add blank
 * lines between the lines, and include the colors of the page.
 */
export function copyShownText(event: ClipboardEvent) {
  const selection = getSelection()
  if (event.defaultPrevented || !event.clipboardData || !selection?.rangeCount || selection.isCollapsed) return
  const range = selection.getRangeAt(0)
  const [copy, lines] = [document.createElement('div'), new Lines()]
  copyNode(copy, outermostFormat(range.commonAncestorContainer), range, lines)
  event.clipboardData.setData('text/plain', lines.toString())
  copy.style.whiteSpace = 'pre-wrap'
  event.clipboardData.setData('text/html', COLLAPSIBLE_SPACES.test(`${lines}`) ? copy.outerHTML : copy.innerHTML)
  event.preventDefault()
}
