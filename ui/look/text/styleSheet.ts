import { type CompiledSelector, compileSelector } from './selectors.ts'
import { type Declaration, expandShorthand } from './shorthands.ts'

export interface Rule {
  selectors: string[]
  declarations: Declaration[]
}
export interface WeightedDeclaration extends Declaration {
  important: boolean
}
export interface IndexedRule {
  selector: CompiledSelector
  /** Only longhands. */
  declarations: WeightedDeclaration[]
  /** Position in the style sheet. */
  orderBase: number
}
export interface RuleIndex {
  byTag: Map<string, IndexedRule[]>
  byClass: Map<string, IndexedRule[]>
  universal: IndexedRule[]
}

/** Parses the declarations of a rule or a style attribute. Semicolons in quotes separate declarations, too. */
export function parseInlineStyle(text: string): Declaration[] {
  const declarations: Declaration[] = []
  for (const piece of text.split(';')) {
    const colon = piece.indexOf(':')
    if (colon < 0) continue
    const property = piece.slice(0, colon).trim().toLowerCase()
    const value = piece.slice(colon + 1).trim()
    if (property && value) declarations.push({ property, value })
  }
  return declarations
}

/** Returns the index after the closing brace of an at-rule, or the text's length without one. */
function endOfAtRule(text: string, start: number) {
  let depth = 0
  for (let at = start; at < text.length; at++) {
    if (text[at] === '{') depth++
    else if (text[at] === '}' && --depth <= 0) return at + 1
  }
  return text.length
}

/** Parses a style sheet. Of the at-rules, only `@font-face` is kept. */
export function parseStylesheet(css: string) {
  const text = css.replace(/\/\*.*?\*\//gs, '')
  const rules: Rule[] = []
  const fontFaceRules: string[] = []
  const visible = /\S/g
  for (let at = 0; ;) {
    visible.lastIndex = at
    const start = visible.exec(text)?.index
    if (start === undefined) break
    if (text[start] === '@') {
      at = endOfAtRule(text, start)
      if (text.startsWith('@font-face', start)) fontFaceRules.push(text.slice(start, at))
      continue
    }
    const open = text.indexOf('{', start)
    if (open < 0) break
    const close = text.indexOf('}', open)
    const end = close < 0 ? text.length : close
    at = end + 1
    const selectors = text
      .slice(start, open)
      .split(',')
      .map(selector => selector.trim())
      .filter(Boolean)
    const declarations = parseInlineStyle(text.slice(open + 1, end))
    if (selectors.length && declarations.length) rules.push({ selectors, declarations })
  }
  return { rules, fontFaceRules }
}

function file(map: Map<string, IndexedRule[]>, key: string, rule: IndexedRule) {
  const filed = map.get(key)
  if (filed) filed.push(rule)
  else map.set(key, [rule])
}

export function indexRules(rules: Rule[]): RuleIndex {
  const index: RuleIndex = { byTag: new Map(), byClass: new Map(), universal: [] }
  let orderBase = 0
  for (const rule of rules) {
    const declarations = rule.declarations.flatMap(({ property, value }) => {
      const important = value.includes('!important')
      const plain = important ? value.replace(/\s*!important\s*/g, '').trim() : value
      return expandShorthand(property, plain).map(longhand => ({ ...longhand, important }))
    })
    for (const text of rule.selectors) {
      const selector = compileSelector(text)
      if (!selector) continue
      const indexed = { selector, declarations, orderBase: orderBase++ }
      const { tag, classes } = selector.rightmost
      if (tag && !selector.rightmostIsRoot) file(index.byTag, tag, indexed)
      if (classes[0]) file(index.byClass, classes[0], indexed)
      if (selector.rightmostIsRoot || !(tag || classes.length)) index.universal.push(indexed)
    }
  }
  return index
}
