import type { StyledNode, TextStyle } from './types.ts'

export const isInlineNode = ({ tagName, style: { display } }: StyledNode) =>
  tagName === '#text' || display === 'inline' || display === 'inline-block'
export const hasOnlyInlineChildren = ({ children }: StyledNode) => children.length > 0 && children.every(isInlineNode)

const RUN_FIELDS = [
  'fontFamily',
  'fontSize',
  'fontWeight',
  'fontStyle',
  'color',
  'textDecorationLine',
  'backgroundColor',
] as const satisfies (keyof TextStyle)[]
export const sameRunStyle = (a: TextStyle, b: TextStyle) => a === b || RUN_FIELDS.every(field => a[field] === b[field])
