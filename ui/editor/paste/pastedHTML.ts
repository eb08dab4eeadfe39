import { DOMParser as DocumentParser, DOMSerializer, type Schema } from '@tiptap/pm/model'
import { NodeName } from '../model/names.ts'
import { readPicture } from '../schema/pictures.ts'
import { isBlock, LINES, normalizeBlocks } from './blocks.ts'
import { normalizeLists } from './lists.ts'

/**
 * Whether HTML can be pasted as it is: a ProseMirror editor copied it, and it contains nothing that ours doesn't
 * support. A `<br>` in a blank line is fine.
 */
const isNormalized = (html: string) =>
  html.includes('data-pm-slice') && !/<(?:br(?!><\/p>)|table)\b|<ol[^>]* start=/i.test(html)

const parse = (html: string) => new DOMParser().parseFromString(html, 'text/html')

/** Whether HTML contains text, and not just a picture. */
export function holdsText(html: string) {
  const { body } = parse(html)
  for (const hidden of body.querySelectorAll('script, style, title')) hidden.remove()
  return body.textContent.trim() !== ''
}

const EMOJI = /^(?:\p{Extended_Pictographic}|\p{Regional_Indicator}{2}|[\d#*]\uFE0F?\u20E3)[^\s\p{L}]*$/u

/** Whether HTML contains pictures that can't be pasted, such as those that only another program can open. */
export const hasUnreadablePictures = (html: string) =>
  [...parse(html).images].some(
    picture => !EMOJI.test(picture.alt) && !picture.src.startsWith('data:') && !readPicture(picture),
  )

/** Matches tracking pixels, which emails contain. Everybody who reads the message would request them. */
const TRACKING_PIXEL = ':is([width="0"], [width="1"]):is([height="0"], [height="1"])'

/**
 * Replaces pictures of emojis, which other chats use, with characters. Removes tracking pixels and pictures that can't
 * be shown.
 */
function normalizePictures(body: HTMLElement) {
  for (const picture of body.querySelectorAll('img'))
    if (EMOJI.test(picture.alt)) picture.replaceWith(picture.alt)
    else if (!readPicture(picture) || picture.matches(TRACKING_PIXEL)) picture.remove()
}

const PRESERVES_SPACES = /white-space(?:-collapse)?:\s*(?:pre|break-spaces)/i

/** Converts line breaks in text that is styled as preformatted to `<br>` elements. */
function convertLineBreaks(body: HTMLElement) {
  const texts = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT)
  const broken: Text[] = []
  while (texts.nextNode()) {
    const text = texts.currentNode as Text
    const styled = text.parentElement!.closest('pre, [style*="white-space"]')
    if (!styled || styled.matches('pre') || !PRESERVES_SPACES.test(styled.getAttribute('style')!)) continue
    const isInLine =
      text.data.trim() || ![text.previousSibling, text.nextSibling].some(beside => beside && isBlock(beside))
    if (isInLine) broken.push(text)
  }
  for (const text of broken) {
    const lines = text.data.split(/\r\n?|\n/).map(line => {
      const kept = body.ownerDocument.createElement('span')
      kept.style.whiteSpace = 'pre-wrap'
      kept.append(line)
      return kept
    })
    text.replaceWith(...lines.flatMap((line, i) => (i ? [body.ownerDocument.createElement('br'), line] : [line])))
  }
}

/** Marks each line in which all spaces must be preserved. */
function markPreservedSpaces(body: HTMLElement) {
  for (const line of body.querySelectorAll<HTMLElement>(LINES)) {
    const texts = line.ownerDocument.createTreeWalker(line, NodeFilter.SHOW_TEXT)
    let keepsAll = true
    while (keepsAll && texts.nextNode()) keepsAll = texts.currentNode.parentElement!.style.whiteSpace === 'pre-wrap'
    if (keepsAll) line.style.whiteSpace = 'pre-wrap'
  }
}

/**
 * Returns a parser that keeps the trailing spaces in lines with preserved spaces. ProseMirror's own parser removes
 * them.
 */
export function createClipboardParser(schema: Schema) {
  const { rules } = DocumentParser.fromSchema(schema)
  const lines = rules.flatMap(rule =>
    rule.tag && LINES.split(', ').includes(rule.tag)
      ? { ...rule, tag: `${rule.tag}[style*="pre-wrap"]`, preserveWhitespace: true as const }
      : [],
  )
  return new DocumentParser(schema, [...lines, ...rules])
}

/** Returns a serializer that adds a `<br>` to blank lines, since other programs wouldn't show them without it. */
export function createClipboardSerializer(schema: Schema) {
  const { nodes, marks } = DOMSerializer.fromSchema(schema)
  const line = nodes[NodeName.Paragraph]!
  const paragraph: typeof line = node => (node.childCount ? line(node) : ['p', ['br']])
  return new DOMSerializer({ ...nodes, [NodeName.Paragraph]: paragraph }, marks)
}

/** Converts HTML that any program copied to the lines, lists and pictures that a message supports. */
export function normalizePastedHTML(html: string) {
  if (isNormalized(html)) return html
  const { body, head } = parse(html)
  // Some office programs put their formats in a style sheet.
  const styles = [...head.querySelectorAll('style'), ...body.querySelectorAll('style')]
  for (const extra of body.querySelectorAll('script, style, title, .Apple-interchange-newline')) extra.remove()
  for (const copied of body.querySelectorAll('[data-pm-slice]')) copied.removeAttribute('data-pm-slice')
  normalizePictures(body)
  normalizeLists(body)
  convertLineBreaks(body)
  normalizeBlocks(body)
  markPreservedSpaces(body)
  return styles.map(({ outerHTML }) => outerHTML).join('') + body.innerHTML
}
