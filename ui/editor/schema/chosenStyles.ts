/**
 * Attributes for the colors and the font that a user chose. Browsers also add the page's colors and font to copied
 * text, so only these attributes are read when pasting.
 */
export const CHOSEN = {
  color: 'data-chosen-color',
  backgroundColor: 'data-chosen-background',
  fontFamily: 'data-chosen-font',
} as const
export type Style = keyof typeof CHOSEN

export const chosenStyles = (styles: Partial<Record<Style, string | null>>) =>
  Object.fromEntries(Object.entries(CHOSEN).map(([style, name]) => [name, styles[style as Style] || undefined]))
