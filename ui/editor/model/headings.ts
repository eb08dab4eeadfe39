/** Font sizes of headings, in pixels. A heading is stored as text with one of these sizes. */
export enum HeadingFontSize {
  One = 32,
  Two = 24,
  Three = 20,
  Four = 16,
  Five = 12,
  Six = 8,
}

export type HeadingLevel = 1 | 2 | 3 | 4 | 5 | 6

const SIZES = [
  HeadingFontSize.One,
  HeadingFontSize.Two,
  HeadingFontSize.Three,
  HeadingFontSize.Four,
  HeadingFontSize.Five,
  HeadingFontSize.Six,
]

export const headingFontSize = (level?: number): number => SIZES[(level ?? 0) - 1] ?? HeadingFontSize.Four

export const headingLevel = (size: number) => (SIZES.indexOf(size) + 1 || 4) as HeadingLevel
