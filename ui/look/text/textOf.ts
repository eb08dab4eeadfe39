import { editorContentStyleSheet } from '../../editor/contentStyleSheet.ts'
import { parseHTMLFragment } from './fragment.ts'
import { assertWidth, createMeasuring, layoutTree } from './layout.ts'
import type { Measuring } from './measuring.ts'
import { buildStyledTree } from './styledTree.ts'
import { extractLines } from './textLines.ts'
import type { LayoutResult, StyledNode } from './types.ts'

interface KnownText {
  tree: StyledNode
  /** By width. */
  layouts: Map<number, LayoutResult>
  usedAt: number
}

/** Letters of HTML, each of which takes some 50 bytes. */
const KEPT_LETTERS = 60_000
/** What was asked for within that time is likely to be on the screen: it stays, however much it is. */
const KEPT_MILLISECONDS = 1000
const KEPT_WIDTHS = 8

/** The one that wasn't needed for the longest time comes first. */
const texts = new Map<string, KnownText>()
let letters = 0
let measuring: Measuring | undefined

function forgetTexts() {
  texts.clear()
  letters = 0
  measuring = undefined
}
function forgetOldTexts(now: number) {
  for (const [html, { usedAt }] of texts) {
    if (letters <= KEPT_LETTERS || usedAt > now - KEPT_MILLISECONDS) return
    texts.delete(html)
    letters -= html.length
  }
}

const usedProperties = new Set(['--font-color', ...(editorContentStyleSheet.match(/(?<=var\()--[\w-]+/g) ?? [])])
let bodyStyle: CSSStyleDeclaration | undefined
let theme = ''
let isThemeKnown = false

/** Asks the page once for all texts of a frame. */
function followTheme() {
  if (isThemeKnown) return
  isThemeKnown = true
  queueMicrotask(() => (isThemeKnown = false))
  if (!bodyStyle) {
    bodyStyle = getComputedStyle(document.body)
    document.fonts.addEventListener('loadingdone', forgetTexts)
  }
  const present = Array.from(usedProperties, name => bodyStyle!.getPropertyValue(name)).join('|')
  if (present !== theme) forgetTexts()
  theme = present
}

const hasPercentage = (html: string) => /style="[^"]*%/.test(html)

/** The layout of a text as the editor shows it, remembered until the theme or a font changes. */
export function textOf(html: string, width: number): LayoutResult {
  assertWidth('textOf', width)
  followTheme()
  const now = performance.now()
  let text = texts.get(html)
  const known = text?.layouts.get(width)
  if (text) texts.delete(html)
  else letters += html.length
  // Percentages refer to the width.
  if (!text || (!known && hasPercentage(html))) {
    const { tree } = buildStyledTree(parseHTMLFragment(html).fragment, editorContentStyleSheet, width)
    text = { tree, layouts: text?.layouts ?? new Map(), usedAt: now }
  }
  text.usedAt = now
  texts.set(html, text)
  if (known) return known

  measuring ??= createMeasuring()
  const { layoutRoot, height } = layoutTree(measuring, text.tree, width)
  const layout = { layoutRoot, height, lines: extractLines(layoutRoot) }
  if (text.layouts.size >= KEPT_WIDTHS) text.layouts.clear()
  text.layouts.set(width, layout)
  forgetOldTexts(now)
  return layout
}
