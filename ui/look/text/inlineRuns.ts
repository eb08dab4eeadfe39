import { hasBoxDecoration } from './decorations.ts'
import { isInlineNode } from './inlineNodes.ts'
import type { StyledNode, TextStyle } from './types.ts'

/** Text in one style, or the edge of an inline box if the text is empty. */
export interface InlineRun {
  text: string
  style: TextStyle
  /** Style of the nearest element that draws a background or a border behind the text. */
  boxStyle?: TextStyle
  boxOpen?: TextStyle
  boxClose?: TextStyle
}

const hasInlineEdges = (style: TextStyle) =>
  style.paddingLeft > 0 || style.paddingRight > 0 || style.borderLeftWidth > 0 || style.borderRightWidth > 0

/** Returns the text of an inline block, which is always on one line. */
const wholeText = ({ textContent, children }: StyledNode): string =>
  textContent?.replace('\n', ' ') ?? children.map(wholeText).join('')

const isArabicLetter = (letter = '') => /[\u0620-\u064a\u066e-\u06d3]/.test(letter)
const JOINER = '\u200d'
/** Without this mark, a joiner at the end of a run is treated as part of the text that follows. */
const RIGHT_TO_LEFT_MARK = '\u200f'

/** Keeps Arabic letters connected within a word of several styles, since each style is painted separately. */
function joinWords(runs: InlineRun[]) {
  for (const [at, run] of runs.entries()) {
    const next = runs[at + 1]
    if (!next || !isArabicLetter(run.text.at(-1)) || !isArabicLetter(next.text[0])) continue
    run.text += JOINER + RIGHT_TO_LEFT_MARK
    next.text = JOINER + next.text
  }
  return runs
}

/** Returns all text below a block as runs, including that of blocks within inline elements. */
export function flattenInlineRuns(children: StyledNode[]) {
  const runs: InlineRun[] = []
  function visit(nodes: StyledNode[], boxStyle?: TextStyle) {
    for (const node of nodes) {
      const { style } = node
      if (node.tagName === '#text') {
        if (node.textContent) runs.push({ text: node.textContent, style, boxStyle })
      } else if (style.display === 'inline-block') {
        const text = wholeText(node)
        runs.push({ text, style, boxStyle: style, boxOpen: style, boxClose: style })
      } else if (isInlineNode(node) && hasBoxDecoration(style)) {
        const hasEdges = hasInlineEdges(style)
        if (hasEdges) runs.push({ text: '', style, boxStyle: style, boxOpen: style })
        visit(node.children, style)
        if (hasEdges) runs.push({ text: '', style, boxStyle: style, boxClose: style })
      } else visit(node.children, boxStyle)
    }
  }
  visit(children)
  return joinWords(runs)
}
