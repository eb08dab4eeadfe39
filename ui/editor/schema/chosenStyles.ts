/**
 * A browser adds the colours and the font of the page to what it copies. Those that somebody chose therefore stand in
 * attributes of their own, and only these are read.
 */
export const CHOSEN = {
  color: 'data-chosen-color',
  backgroundColor: 'data-chosen-background',
  fontFamily: 'data-chosen-font',
} as const
export type Style = keyof typeof CHOSEN

export const chosenStyles = (styles: Partial<Record<Style, string | null>>) =>
  Object.fromEntries(Object.entries(CHOSEN).map(([style, name]) => [name, styles[style as Style] || undefined]))
