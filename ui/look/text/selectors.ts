/** The part of a selector that applies to a single element. */
interface SimpleSelector {
  /** Empty for any element. */
  tag: string
  classes: string[]
}
type Specificity = readonly [ids: number, classes: number, types: number]
export interface CompiledSelector {
  parts: SimpleSelector[]
  /** Combinators between adjacent parts. */
  combinators: (' ' | '>')[]
  rightmost: SimpleSelector
  rightmostIsRoot: boolean
  spec: Specificity
}
/** The properties of an element that selectors need. */
export interface MatchNode {
  tagName: string
  classes: ReadonlySet<string>
  parent: MatchNode | null
}

const UNSUPPORTED = /::|:(?:nth-|hover|focus|active|visited|first-child|last-child)/

/** Parses the selector of a single element. Unsupported syntax stays in the tag, which then matches nothing. */
const parseSimpleSelector = (compound: string): SimpleSelector => ({
  tag: compound
    .replace(/[.:][\w-]+/g, '')
    .trim()
    .toLowerCase()
    .replace(/^\*$/, ''),
  classes: (compound.match(/\.[\w-]+/g) ?? []).map(name => name.slice(1)),
})

export function selectorSpecificity(selector: string): Specificity {
  const counts: [number, number, number] = [0, 0, 0]
  for (const compound of selector.replace(/::[\w-]+/g, '').split(/[\s>]+/)) {
    counts[0] += compound.match(/#[\w-]+/g)?.length ?? 0
    counts[1] += compound.match(/\.[\w-]+/g)?.length ?? 0
    const type = compound.replace(/[#.:][\w-]+/g, '')
    if (type && type !== '*') counts[2]++
  }
  return counts
}

const isRoot = ({ tag }: SimpleSelector) => tag === 'html' || tag === 'body'

/** Compiles a selector, or returns null if it isn't supported. */
export function compileSelector(selector: string): CompiledSelector | null {
  if (UNSUPPORTED.test(selector)) return null
  const parts: SimpleSelector[] = []
  const combinators: (' ' | '>')[] = []
  let combinator: ' ' | '>' = ' '
  for (const word of selector.trim().split(/\s+/)) {
    if (word === '>') {
      combinator = '>'
      continue
    }
    if (parts.length) combinators.push(combinator)
    combinator = ' '
    if (word) parts.push(parseSimpleSelector(word))
  }
  const rightmost = parts.at(-1)
  if (!rightmost) return null
  return { parts, combinators, rightmost, rightmostIsRoot: isRoot(rightmost), spec: selectorSpecificity(selector) }
}

const matchesSimpleSelector = ({ tag, classes }: SimpleSelector, node: MatchNode) =>
  (!tag || tag === node.tagName) && classes.every(name => node.classes.has(name))

/** Whether an ancestor matches. "html" and "body" match the root. */
const matchesAncestor = (part: SimpleSelector, node: MatchNode) =>
  (!node.parent && isRoot(part)) || matchesSimpleSelector(part, node)

export function matchesSelector(selector: CompiledSelector, node: MatchNode) {
  const { parts, combinators, rightmost, rightmostIsRoot } = selector
  if (rightmostIsRoot ? node.parent : !matchesSimpleSelector(rightmost, node)) return false
  let ancestor = node.parent
  for (let at = parts.length - 2; at >= 0; at--) {
    const part = parts[at]!
    if (combinators[at] === ' ') while (ancestor && !matchesAncestor(part, ancestor)) ancestor = ancestor.parent
    if (!ancestor || !matchesAncestor(part, ancestor)) return false
    ancestor = ancestor.parent
  }
  return true
}
