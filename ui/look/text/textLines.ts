import type { LayoutBox, LayoutText, TextLine } from './types.ts'

/** Returns the lines of a layout, joining texts whose baselines are close together. */
export function extractLines(root: LayoutBox) {
  const texts: LayoutText[] = []
  function collect({ children }: LayoutBox) {
    for (const child of children) {
      if (child.type === 'box') collect(child)
      else if (child.text.trim()) texts.push(child)
    }
  }
  collect(root)
  const lines: TextLine[] = []
  let largest = 0
  for (const { y, text, style } of texts.sort((a, b) => a.y - b.y)) {
    const line = lines.at(-1)
    largest = Math.max(largest, style.fontSize)
    if (line && y - line.y < largest / 2) line.text += text
    else {
      lines.push({ y: Math.round(y), text })
      largest = style.fontSize
    }
  }
  return lines
}
