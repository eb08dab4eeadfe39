import type { TextStyle } from './types.ts'

export const SIDES = ['Top', 'Right', 'Bottom', 'Left'] as const
export type Side = (typeof SIDES)[number]

export const isTransparentColor = (color: string) => !color || color === 'transparent' || color === 'rgba(0, 0, 0, 0)'
export const hasBorderSide = (style: TextStyle, side: Side) =>
  style[`border${side}Width`] > 0 && style[`border${side}Style`] !== 'none'
export const hasBoxDecoration = (style: TextStyle) =>
  !isTransparentColor(style.backgroundColor) || SIDES.some(side => hasBorderSide(style, side))
