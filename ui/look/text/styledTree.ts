import { createVarResolver } from './customProperties.ts'
import { applyDeclaration } from './declarations.ts'
import { inheritStyle } from './inheritance.ts'
import { type MatchNode, matchesSelector } from './selectors.ts'
import { expandShorthand } from './shorthands.ts'
import {
  type IndexedRule,
  parseInlineStyle,
  readStylesheet,
  type RuleIndex,
  type WeightedDeclaration,
} from './styleSheet.ts'
import { isInlineTag, tagDefaultStyles } from './tagDefaults.ts'
import { defaultTextStyle } from './textStyle.ts'
import type { StyledNode, TextStyle } from './types.ts'

/** The same for every element of a text. */
interface Build {
  rules: RuleIndex
  resolve: (value: string) => string
  initial: TextStyle
  width: number
}

/** The marker doesn't follow the style or the start number of the list. */
export function listMarkerText(element: Element) {
  if (element.localName !== 'li') return
  const list = element.parentElement
  if (!list || list.localName === 'ul') return '•'
  if (list.localName !== 'ol') return
  let position = 1
  for (let other = element.previousElementSibling; other; other = other.previousElementSibling)
    if (other.localName === 'li') position++
  return `${position}.`
}

/** From the weakest to the strongest. */
function byStrength({ selector: { spec: a }, orderBase: first }: IndexedRule, { selector, orderBase }: IndexedRule) {
  const b = selector.spec
  return a[0] - b[0] || a[1] - b[1] || a[2] - b[2] || first - orderBase
}

const NONE: readonly WeightedDeclaration[] = []
/** What the style sheet says of an element, in the order in which it applies. */
function cascade({ byTag, byClass, universal }: RuleIndex, node: MatchNode) {
  const matching = new Set<IndexedRule>()
  const collect = (rules: IndexedRule[] = []) => {
    for (const rule of rules) if (matchesSelector(rule.selector, node)) matching.add(rule)
  }
  collect(byTag.get(node.tagName))
  for (const name of node.classes) collect(byClass.get(name))
  collect(universal)
  if (!matching.size) return NONE
  const declarations = [...matching].sort(byStrength).flatMap(rule => rule.declarations)
  return declarations.some(({ important }) => important)
    ? declarations.toSorted((a, b) => Number(a.important) - Number(b.important))
    : declarations
}

/** Takes the defaults of a tag but for the font size, which is known by now. */
function applyTagDefaults(style: TextStyle, tag: string, parentDirection: string, own: Set<string>) {
  const defaults = tagDefaultStyles.get(tag)
  if (!defaults) return
  const { fontSize } = style
  Object.assign(style, defaults)
  style.fontSize = fontSize
  for (const field in defaults) own.add(field.replace(/[A-Z]/g, capital => `-${capital.toLowerCase()}`))
  for (const field of ['marginTop', 'marginBottom', 'lineHeight'] as const)
    if (style[field] < 0) style[field] *= -fontSize
  if (tag === 'ul' || tag === 'ol') {
    const side = parentDirection === 'rtl' ? 'Right' : 'Left'
    style[`padding${side}`] = 40
  }
}

const FOLLOWING_COLOR = [
  ['text-decoration-color', 'textDecorationColor'],
  ['-webkit-text-stroke-color', 'webkitTextStrokeColor'],
  ['border-top-color', 'borderTopColor'],
  ['border-right-color', 'borderRightColor'],
  ['border-bottom-color', 'borderBottomColor'],
  ['border-left-color', 'borderLeftColor'],
] as const

const linesOf = (style: TextStyle) => style.textDecorationLine.split(/\s+/).filter(line => line && line !== 'none')

function styleOf(build: Build, element: Element, node: MatchNode, parent: TextStyle) {
  const { resolve, width } = build
  const style = { ...build.initial }
  const own = new Set(['font-size'])
  const apply = (property: string, value: string, baseFontSize: number) =>
    applyDeclaration(style, property, resolve(value), baseFontSize, width, parent.direction)

  const declared = cascade(build.rules, node)
  const attribute = element.getAttribute('style')
  const inline = attribute ? parseInlineStyle(attribute) : []

  const tagSize = tagDefaultStyles.get(node.tagName)?.fontSize ?? 1
  style.fontSize = tagSize < 10 ? tagSize * parent.fontSize : tagSize
  for (const { property, value } of [...declared, ...inline])
    if (property === 'font-size') apply(property, value, parent.fontSize)
  const { fontSize } = style

  applyTagDefaults(style, node.tagName, parent.direction, own)
  for (const { property, value } of declared) {
    if (property === 'font-size') continue
    apply(property, value, fontSize)
    own.add(property === 'word-wrap' ? 'overflow-wrap' : property)
  }
  // Only an element's own attribute makes a box that wide.
  style.width = 0
  for (const { property, value } of inline) {
    if (property === 'font-size') continue
    for (const longhand of expandShorthand(property, resolve(value))) {
      apply(longhand.property, longhand.value, fontSize)
      own.add(longhand.property === 'word-wrap' ? 'overflow-wrap' : longhand.property)
    }
  }
  const direction = element.getAttribute('dir')
  if (direction) {
    style.direction = direction
    own.add('direction')
  }

  inheritStyle(style, parent, own)
  for (const [property, field] of FOLLOWING_COLOR)
    if (!own.has(property) || style[field].toLowerCase() === 'currentcolor') style[field] = style.color
  // An underline goes through all that is in the element.
  if (parent.textDecorationLine !== 'none')
    style.textDecorationLine = [...new Set([...linesOf(style), ...linesOf(parent)])].join(' ') || 'none'
  return style
}

const isBlank = (text: string) => !/[\S\u00a0]/.test(text)
const isInline = (node: Node) =>
  node.nodeType === Node.TEXT_NODE || (node.nodeType === Node.ELEMENT_NODE && isInlineTag((node as Element).localName))

/** Blanks between blocks, and line feeds that only lay out the source, aren't text. */
function isLost(text: Text, whiteSpace: string) {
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

function convert(build: Build, child: Node, style: TextStyle, parent: MatchNode): StyledNode | null {
  if (child.nodeType === Node.TEXT_NODE)
    return isLost(child as Text, style.whiteSpace) ? null : textNode((child as Text).data, style)
  if (child.nodeType !== Node.ELEMENT_NODE) return null
  const element = child as Element
  if (element.localName === 'style' || element.localName === 'script') return null
  return element.localName === 'br' ? textNode('\n', style) : styleElement(build, element, style, parent)
}

const NO_CLASSES: ReadonlySet<string> = new Set()
function styleElement(build: Build, element: Element, parentStyle: TextStyle, parent: MatchNode | null): StyledNode {
  const tagName = element.localName
  const names = element.getAttribute('class')?.match(/\S+/g)
  const node = { tagName, classes: names ? new Set(names) : NO_CLASSES, parent }
  const style = styleOf(build, element, node, parentStyle)
  const children: StyledNode[] = []
  for (let child = element.firstChild; child; child = child.nextSibling) {
    const styled = convert(build, child, style, node)
    if (styled) children.push(styled)
  }
  const listMarker = listMarkerText(element)
  return { element, tagName, style, children, ...(listMarker && { listMarker }) }
}

/** The texts of an element share its style. The clean-up takes the sheet's fonts out of the document again. */
export function buildStyledTree(fragment: DocumentFragment, css: string, width: number) {
  const { index: rules, fontFaceRules } = readStylesheet(css)
  const resolve = createVarResolver()
  const initial = defaultTextStyle(resolve)
  const root = fragment.ownerDocument.createElement('div')
  root.append(fragment)
  const tree = styleElement({ rules, resolve, initial, width }, root, initial, null)

  let fonts: HTMLStyleElement | undefined
  if (fontFaceRules.length) {
    fonts = document.createElement('style')
    fonts.textContent = fontFaceRules.join('\n')
    document.head.append(fonts)
  }
  return { tree, cleanup: () => fonts?.remove() }
}
