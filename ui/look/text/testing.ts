import { parseHTMLFragment } from './fragment.ts'
import { type MeasuringContext, TextMeasurer } from './textMeasurer.ts'
import { buildStyledTree } from './styledTree.ts'
import type { DebugCallback, StyledNode } from './types.ts'

/** Measures with a mock context. At 16 pixels, each letter has a width of 10, an ascent of 12 and a descent of 4. */
export function measureEvenLetters(debug?: DebugCallback) {
  const context = {
    font: '',
    measureText(text: string) {
      const size = Number(/([\d.]+)px/.exec(context.font)![1])
      const metrics = { width: [...text].length * size * 0.625 }
      return { ...metrics, fontBoundingBoxAscent: size * 0.75, fontBoundingBoxDescent: size * 0.25 }
    },
  }
  return new TextMeasurer(context as unknown as MeasuringContext, 'performance', debug)
}

export const styledTree = (html: string, width = 300): StyledNode =>
  buildStyledTree(parseHTMLFragment(html).fragment, '', width).tree
