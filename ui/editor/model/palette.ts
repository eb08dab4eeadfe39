import { ColorUtil } from '#ui/kit/base/colorUtil.ts'

export interface TextColor {
  name: string
  colorString: string
}

/** In the order of the colour menu. */
export const TextColorPalette: readonly TextColor[] = [
  { name: 'Gray', colorString: 'rgb(129,129,129)' },
  { name: 'Brown', colorString: 'rgb(83,49,12)' },
  { name: 'Orange', colorString: 'rgb(251,96,0)' },
  { name: 'Yellow', colorString: 'rgb(255,180,0)' },
  { name: 'Green', colorString: 'rgb(14,143,0)' },
  { name: 'Blue', colorString: 'rgb(0,101,255)' },
  { name: 'Purple', colorString: 'rgb(140,0,255)' },
  { name: 'Red', colorString: 'rgb(255,0,0)' },
  { name: 'Pink', colorString: 'rgb(255,0,140)' },
]

/** A background must leave the text on it readable. */
export const TEXT_BACKGROUND_ALPHA = 0.25

/** The text of a background colour as the document holds it. */
export const textBackground = (color: Parameters<typeof ColorUtil.toRGB>[0]) =>
  ColorUtil.toRGB(color, TEXT_BACKGROUND_ALPHA)
