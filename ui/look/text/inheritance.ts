import type { TextStyle } from './types.ts'

/** Inherited CSS properties with their style fields. */
const INHERITED_PROPERTIES = [
  ['font-family', 'fontFamily'],
  ['font-size', 'fontSize'],
  ['font-weight', 'fontWeight'],
  ['font-style', 'fontStyle'],
  ['color', 'color'],
  ['text-align', 'textAlign'],
  ['text-transform', 'textTransform'],
  ['white-space', 'whiteSpace'],
  ['word-break', 'wordBreak'],
  ['overflow-wrap', 'overflowWrap'],
  ['direction', 'direction'],
  ['letter-spacing', 'letterSpacing'],
  ['word-spacing', 'wordSpacing'],
  ['line-height', 'lineHeight'],
  ['text-shadow', 'textShadow'],
  ['font-kerning', 'fontKerning'],
  ['list-style-type', 'listStyleType'],
  ['vertical-align', 'verticalAlign'],
] as const satisfies [string, keyof TextStyle][]

/** Copies all inherited properties that the child doesn't set itself. */
export function inheritStyle(child: TextStyle, parent: TextStyle, ownProperties: ReadonlySet<string>) {
  for (const [property, field] of INHERITED_PROPERTIES)
    if (!ownProperties.has(property)) (child as unknown as Record<string, unknown>)[field] = parent[field]
  if (ownProperties.has('line-height')) return
  const multiplier = parent._lineHeightMultiplier
  child._lineHeightMultiplier = multiplier
  if (multiplier !== undefined) child.lineHeight = multiplier * child.fontSize
}
