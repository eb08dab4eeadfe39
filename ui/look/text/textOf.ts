import { editorContentStyleSheet } from '#ui/editor/contentStyleSheet.ts'
import { createVarResolver } from './customProperties.ts'
import { parseHTMLFragment } from './fragment.ts'
import { assertWidth, createMeasuring, layoutTree } from './layout.ts'
import type { Measuring } from './measuring.ts'
import { buildStyledTree } from './styledTree.ts'
import type { StyledNode, TextLayout } from './types.ts'

interface KnownText {
  tree: StyledNode
  /** Whether the tree holds at one width alone. */
  isRelative: boolean
  width: number
  layout: TextLayout
  usedAt: number
}

/** Letters of HTML, each of which takes some 40 bytes. */
const KEPT_LETTERS = 60_000
/** What was asked for within that time is likely to be on the screen: it stays, however much it is. */
const KEPT_MILLISECONDS = 1000

/** By their HTML. The text that wasn't needed for the longest time comes first. */
const texts = new Map<string, KnownText>()
let letters = 0
let measuring: Measuring | undefined

function forgetTexts() {
  texts.clear()
  letters = 0
  measuring = undefined
}
function forget(html: string) {
  if (texts.delete(html)) letters -= html.length
}
function remember(html: string, text: KnownText) {
  texts.set(html, text)
  letters += html.length
  if (letters <= KEPT_LETTERS) return
  for (const [old, { usedAt }] of texts) {
    if (letters <= KEPT_LETTERS || usedAt > text.usedAt - KEPT_MILLISECONDS) return
    forget(old)
  }
}

let theme: ReturnType<typeof createVarResolver> | undefined
let isThemeKnown = false

/** Asks the page once for all texts of a frame. */
function followTheme() {
  if (isThemeKnown) return
  isThemeKnown = true
  queueMicrotask(() => (isThemeKnown = false))
  if (theme?.isCurrent()) return
  if (!theme) document.fonts.addEventListener('loadingdone', forgetTexts)
  forgetTexts()
  theme = createVarResolver()
  theme(`var(--font-color) ${editorContentStyleSheet}`)
}

function readText(html: string, width: number) {
  // The text may name colours of the theme that no text before it did.
  theme!(html)
  return buildStyledTree(parseHTMLFragment(html).fragment, editorContentStyleSheet, width)
}

/** The layout of a text as the editor shows it, remembered until the theme or a font changes. */
export function textOf(html: string, width: number): TextLayout {
  assertWidth('textOf', width)
  followTheme()
  const usedAt = performance.now()
  let text = texts.get(html)
  if (text?.width !== width) {
    const { tree, isRelative } = text && !text.isRelative ? text : readText(html, width)
    measuring ??= createMeasuring()
    text = { tree, isRelative, width, layout: layoutTree(measuring, tree, width), usedAt }
  } else if (usedAt - text.usedAt < KEPT_MILLISECONDS / 2) return text.layout
  text.usedAt = usedAt
  forget(html)
  remember(html, text)
  return text.layout
}
