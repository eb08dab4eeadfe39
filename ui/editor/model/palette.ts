import { ColorUtil } from '#ui/kit/base/colorUtil.ts'

export interface TextColor {
  name: string
  colorString: string
}

/** Text colors, in the order of the color menu. */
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

/** Opacity of text backgrounds, which keeps the text on them readable. */
export const TEXT_BACKGROUND_ALPHA = 0.25

/** Returns a background color in the CSS format that the document stores. */
export const textBackground = (color: Parameters<typeof ColorUtil.toRGB>[0]) =>
  ColorUtil.toRGB(color, TEXT_BACKGROUND_ALPHA)
