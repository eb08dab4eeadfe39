import { layoutBlock } from './blocks.ts'
import { parseHTMLFragment } from './fragment.ts'
import { attachListMarkers } from './listMarkers.ts'
import { Measuring } from './measuring.ts'
import { buildStyledTree } from './styledTree.ts'
import { extractLines } from './textLines.ts'
import type { Accuracy, DebugCallback, LayoutResult, StyledNode, TextLayout } from './types.ts'

export interface LayoutOptions {
  /** With its `style` elements anywhere in it. */
  html: string
  width: number
  /** Stands in for the height of the text. */
  height?: number
  accuracy?: Accuracy
  debug?: DebugCallback
}

export function createMeasuring(accuracy?: Accuracy, debug?: DebugCallback) {
  return new Measuring(document.createElement('canvas').getContext('2d')!, accuracy, debug)
}

export function layoutTree(measuring: Measuring, root: StyledNode, width: number): TextLayout {
  const { box, height } = layoutBlock(measuring, root, 0, 0, width)
  attachListMarkers(measuring, box, root)
  return { layoutRoot: box, height }
}

export function assertWidth(caller: string, width: number) {
  if (!(width > 0)) throw new TypeError(`${caller}: width must be a positive number, got ${width}`)
}

/** Each call measures anew: fonts may have come since the last one. */
export function layout({ html, width, height, accuracy, debug }: LayoutOptions): LayoutResult {
  assertWidth('layout', width)
  const { fragment, css } = parseHTMLFragment(html)
  const { tree, cleanup } = buildStyledTree(fragment, css, width)
  try {
    const { layoutRoot, height: measured } = layoutTree(createMeasuring(accuracy, debug), tree, width)
    return { layoutRoot, height: height || measured, lines: extractLines(layoutRoot) }
  } finally {
    cleanup()
  }
}
