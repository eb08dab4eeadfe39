/**
 * Attributes for the colors and the font that a user chose. Browsers also add the page's colors and font to copied
 * text, so only these attributes are read when pasting.
 */
export const CHOSEN_STYLE_ATTRIBUTES = {
  color: 'data-chosen-color',
  backgroundColor: 'data-chosen-background',
  fontFamily: 'data-chosen-font',
} as const
export type Style = keyof typeof CHOSEN_STYLE_ATTRIBUTES

export const chosenStyleAttributes = (styles: Partial<Record<Style, string | null>>) =>
  Object.fromEntries(
    Object.entries(CHOSEN_STYLE_ATTRIBUTES).map(([style, name]) => [name, styles[style as Style] || undefined]),
  )
