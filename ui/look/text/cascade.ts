import { createVarResolver } from './customProperties.ts'
import { applyDeclaration, withSide } from './declarations.ts'
import { inheritStyle } from './inheritance.ts'
import { type MatchNode, matchesSelector } from './selectors.ts'
import { expandShorthand } from './shorthands.ts'
import {
  type IndexedRule,
  indexRules,
  parseInlineStyle,
  parseStylesheet,
  type RuleIndex,
  type WeightedDeclaration,
} from './styleSheet.ts'
import { tagDefaultStyles } from './tagDefaults.ts'
import { defaultTextStyle } from './textStyle.ts'
import type { TextStyle } from './types.ts'

/** Sorts rules by specificity, then by their order in the style sheet. */
function byStrength({ selector: { spec: a }, orderBase: first }: IndexedRule, { selector, orderBase }: IndexedRule) {
  const b = selector.spec
  return a[0] - b[0] || a[1] - b[1] || a[2] - b[2] || first - orderBase
}

/** Returns the declarations of a style sheet for an element, in the order in which they apply. */
function declarationsFor({ byTag, byClass, universal }: RuleIndex, node: MatchNode): WeightedDeclaration[] {
  const matching = new Set<IndexedRule>()
  for (const rules of [byTag.get(node.tagName), ...[...node.classes].map(name => byClass.get(name)), universal])
    for (const rule of rules ?? []) if (matchesSelector(rule.selector, node)) matching.add(rule)
  return [...matching]
    .sort(byStrength)
    .flatMap(rule => rule.declarations)
    .sort((a, b) => Number(a.important) - Number(b.important))
}

/** Applies the default styles of a tag, except the font size, which is already computed. */
function applyTagDefaults(style: TextStyle, tag: string, own: Set<string>) {
  const defaults = tagDefaultStyles.get(tag)
  if (!defaults) return
  const { fontSize } = style
  Object.assign(style, defaults, { fontSize })
  for (const field in defaults) own.add(field.replace(/[A-Z]/g, capital => `-${capital.toLowerCase()}`))
  for (const field of ['marginTop', 'marginBottom', 'lineHeight'] as const)
    if (style[field] < 0) style[field] *= -fontSize
  if (tag === 'ul' || tag === 'ol') style[style.direction === 'rtl' ? 'paddingRight' : 'paddingLeft'] = 40
}

/** Colors that default to the text color. */
const FOLLOWING_COLOR = [
  ['text-decoration-color', 'textDecorationColor'],
  ['-webkit-text-stroke-color', 'webkitTextStrokeColor'],
  ['border-top-color', 'borderTopColor'],
  ['border-right-color', 'borderRightColor'],
  ['border-bottom-color', 'borderBottomColor'],
  ['border-left-color', 'borderLeftColor'],
] as const

const linesOf = (style: TextStyle) => style.textDecorationLine.split(/\s+/).filter(line => line && line !== 'none')

/** The style that all elements with the same tag, classes, direction, style attribute and ancestors share. */
export interface ResolvedElement extends MatchNode {
  style: TextStyle
  /** Whether the style contains percentages, and so is valid for only one width of the text. */
  isRelative: boolean
  /** Child elements, keyed by everything that their style depends on. */
  children: Map<string, ResolvedElement>
}

const NO_CLASSES: ReadonlySet<string> = new Set()
const KEPT_ELEMENTS = 5000

/** A parsed style sheet with a cache of computed styles. */
class Cascade {
  readonly fontFaceRules: string[]
  private readonly rules: RuleIndex
  private resolve = createVarResolver()
  private initial = defaultTextStyle(this.resolve)
  private roots: ResolvedElement['children'] = new Map()
  private known = 0

  constructor(css: string) {
    const { rules, fontFaceRules } = parseStylesheet(css)
    this.rules = indexRules(rules)
    this.fontFaceRules = fontFaceRules
  }
  /** Clears the cache if the theme has changed or the cache is full. Must be called before each text. */
  refresh() {
    if (this.known < KEPT_ELEMENTS && this.resolve.isCurrent()) return
    this.resolve = createVarResolver()
    this.initial = defaultTextStyle(this.resolve)
    this.roots = new Map()
    this.known = 0
  }
  /** Returns the style of an element. Without a direction, it inherits that of its parent. */
  resolveElement(element: Element, parent: ResolvedElement | null, width: number, direction = '') {
    const [names, attribute] = ['class', 'style'].map(name => element.getAttribute(name) ?? '')
    const siblings = parent?.children ?? this.roots
    const key = `${element.localName}\n${names}\n${direction}\n${attribute}`
    const known = siblings.get(key)
    if (known) return known
    const node = {
      tagName: element.localName,
      classes: names ? new Set(names.match(/\S+/g)) : NO_CLASSES,
      parent,
    }
    const resolved = {
      ...node,
      ...this.styleOf(node, attribute!, direction, parent?.style ?? this.initial, width),
      children: new Map(),
    }
    if (!resolved.isRelative) {
      siblings.set(key, resolved)
      this.known++
    }
    return resolved
  }

  private styleOf(node: MatchNode, attribute: string, direction: string, parent: TextStyle, width: number) {
    const style = { ...this.initial, direction: direction || parent.direction }
    /** Properties that the element sets itself, and so doesn't inherit. */
    const own = new Set(['font-size', 'direction'])
    let isRelative = false
    const apply = (property: string, value: string, baseFontSize: number) => {
      isRelative ||= value.trim().endsWith('%')
      applyDeclaration(style, property, value, baseFontSize, width, style.direction)
      own.add(property === 'word-wrap' ? 'overflow-wrap' : withSide(property, style.direction))
    }
    const declared = declarationsFor(this.rules, node)
    const inline = parseInlineStyle(attribute)

    const tagSize = tagDefaultStyles.get(node.tagName)?.fontSize ?? 1
    style.fontSize = tagSize < 10 ? tagSize * parent.fontSize : tagSize
    for (const { property, value } of [...declared, ...inline])
      if (property === 'font-size') apply(property, this.resolve(value), parent.fontSize)
    const { fontSize } = style

    applyTagDefaults(style, node.tagName, own)
    for (const { property, value } of declared)
      if (property !== 'font-size') apply(property, this.resolve(value), fontSize)
    // Only the style attribute can set a width.
    style.width = 0
    for (const { property, value } of inline)
      if (property !== 'font-size')
        for (const longhand of expandShorthand(property, this.resolve(value)))
          apply(longhand.property, longhand.value, fontSize)

    inheritStyle(style, parent, own)
    for (const [property, field] of FOLLOWING_COLOR)
      if (!own.has(property) || style[field].toLowerCase() === 'currentcolor') style[field] = style.color
    // Text decorations also apply to all descendants.
    const lines = new Set([...linesOf(style), ...linesOf(parent)])
    if (lines.size) style.textDecorationLine = [...lines].join(' ')
    return { style, isRelative }
  }
}

const KEPT_SHEETS = 20
const cascades = new Map<string, Cascade>()

/** Returns the cascade of a style sheet. It is cached, since nearly all texts have the same style sheet. */
export function cascadeOf(css: string) {
  const known = cascades.get(css)
  if (known) return known
  if (cascades.size >= KEPT_SHEETS) cascades.delete(cascades.keys().next().value!)
  const cascade = new Cascade(css)
  cascades.set(css, cascade)
  return cascade
}
