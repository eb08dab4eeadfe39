import { layoutBlock } from './blocks.ts'
import { parseHTMLFragment } from './fragment.ts'
import { attachListMarkers } from './listMarkers.ts'
import { TextMeasurer } from './textMeasurer.ts'
import { buildStyledTree } from './styledTree.ts'
import { extractLines } from './textLines.ts'
import type { Accuracy, DebugCallback, LayoutResult, StyledNode, TextLayout } from './types.ts'

export interface LayoutOptions {
  /** May contain `style` elements anywhere. */
  html: string
  width: number
  /** Overrides the measured height. */
  height?: number
  accuracy?: Accuracy
  debug?: DebugCallback
}

export function createTextMeasurer(accuracy?: Accuracy, debug?: DebugCallback) {
  return new TextMeasurer(document.createElement('canvas').getContext('2d')!, accuracy, debug)
}

export function layoutTree(measurer: TextMeasurer, root: StyledNode, width: number): TextLayout {
  const { box, height } = layoutBlock(measurer, root, 0, 0, width)
  attachListMarkers(measurer, box, root)
  return { layoutRoot: box, height }
}

export function assertWidth(caller: string, width: number) {
  if (!(width > 0)) throw new TypeError(`${caller}: width must be a positive number, got ${width}`)
}

/** Lays out HTML. Each call measures the text again, since fonts may have loaded since the last one. */
export function layout({ html, width, height, accuracy, debug }: LayoutOptions): LayoutResult {
  assertWidth('layout', width)
  const { fragment, css } = parseHTMLFragment(html)
  const { tree, cleanup } = buildStyledTree(fragment, css, width)
  try {
    const { layoutRoot, height: measured } = layoutTree(createTextMeasurer(accuracy, debug), tree, width)
    return { layoutRoot, height: height || measured, lines: extractLines(layoutRoot) }
  } finally {
    cleanup()
  }
}
