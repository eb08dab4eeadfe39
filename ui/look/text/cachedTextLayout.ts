import { editorContentStyleSheet } from '#ui/editor/contentStyleSheet.ts'
import { createVarResolver } from './customProperties.ts'
import { parseHTMLFragment } from './fragment.ts'
import { assertWidth, createTextMeasurer, layoutTree } from './layout.ts'
import type { TextMeasurer } from './textMeasurer.ts'
import { buildStyledTree } from './styledTree.ts'
import type { StyledNode, TextLayout } from './types.ts'

interface KnownText {
  tree: StyledNode
  /** Whether the tree is valid for only one width. */
  isRelative: boolean
  width: number
  layout: TextLayout
  usedAt: number
}

/** Maximum number of HTML characters in the cache. Each of them takes some 40 bytes. */
const KEPT_LETTERS = 60_000
/** Texts that were used within this time are probably visible, and stay in the cache whatever its size. */
const KEPT_MILLISECONDS = 1000

/** Keyed by HTML, with the least recently used text first. */
const texts = new Map<string, KnownText>()
let letters = 0
let measurer: TextMeasurer | undefined

function forgetTexts() {
  texts.clear()
  letters = 0
  measurer = undefined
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

/** Clears the cache if the theme has changed. This is checked once for all texts of a frame. */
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

function styledTreeOf(html: string, width: number) {
  // Track the theme colors that only this text uses.
  theme!(html)
  return buildStyledTree(parseHTMLFragment(html).fragment, editorContentStyleSheet, width)
}

/** Returns the layout of a text as shown in the text editor. It is cached until the theme or a font changes. */
export function cachedTextLayout(html: string, width: number): TextLayout {
  assertWidth('cachedTextLayout', width)
  followTheme()
  const usedAt = performance.now()
  let text = texts.get(html)
  if (text?.width !== width) {
    const { tree, isRelative } = text && !text.isRelative ? text : styledTreeOf(html, width)
    measurer ??= createTextMeasurer()
    text = { tree, isRelative, width, layout: layoutTree(measurer, tree, width), usedAt }
  } else if (usedAt - text.usedAt < KEPT_MILLISECONDS / 2) return text.layout
  text.usedAt = usedAt
  forget(html)
  remember(html, text)
  return text.layout
}
