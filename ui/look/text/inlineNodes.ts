import type { StyledNode } from './types.ts'

export const isInlineNode = ({ tagName, style: { display } }: StyledNode) =>
  tagName === '#text' || display === 'inline' || display === 'inline-block'
export const hasOnlyInlineChildren = ({ children }: StyledNode) => children.length > 0 && children.every(isInlineNode)
