/** Elements that start a new line in a page. */
const BLOCKS = `address, article, aside, blockquote, caption, center, dd, details, dialog, div, dl, dt, fieldset, figcaption,
  figure, footer, form, h1, h2, h3, h4, h5, h6, header, hr, img, li, main, nav, ol, p, pre, section, summary, table, tbody,
  td, tfoot, th, thead, tr, ul`
/** Blocks that contain a single line of text. */
export const LINES = 'p, h1, h2, h3, h4, h5, h6, summary'
/**
 * Blocks that a message supports, and table cells, which are needed until their row is converted. All other blocks are
 * replaced by their content.
 */
const SUPPORTED = `${LINES}, blockquote, details, [data-type=detailsContent], img, li, ol, pre, td, th, ul`
const EMPTY_BUT_SHOWN = 'br, img, [data-emoji-id], [data-emoji-name], [data-group-id], [data-type=mention]'

export const isBlock = (node: Node): node is HTMLElement =>
  node instanceof Element && (node.matches(BLOCKS) || node.querySelector(BLOCKS) !== null)
const isBlank = (node: Element) => !node.textContent.trim() && !node.querySelector(EMPTY_BUT_SHOWN)
/** Whether an element takes up no space. A non-breaking space does, unlike other whitespace between two blocks. */
const takesNoSpace = (node: Element) => isBlank(node) && !node.textContent.includes('\u00A0')

/** Splits a line at each `<br>`. A `<br>` at the end of a block doesn't start another line. */
function splitAtBreaks(line: HTMLElement) {
  const breaks = line.querySelectorAll('br')
  for (const end of breaks) {
    const range = line.ownerDocument.createRange()
    range.setStart(line, 0)
    range.setEndBefore(end)
    const before = line.cloneNode() as HTMLElement
    before.append(range.extractContents())
    if (isBlank(before)) before.replaceChildren()
    line.before(before)
    end.remove()
  }
  // If a selection ends at the start of a heading, the browser copies the heading without its text.
  if (takesNoSpace(line) && (breaks.length || line.matches('h1, h2, h3, h4, h5, h6'))) line.remove()
  else if (isBlank(line)) line.replaceChildren()
}

function normalizeCode(code: Element) {
  for (const end of code.querySelectorAll('br')) end.replaceWith('\n')
  for (const line of code.querySelectorAll(BLOCKS)) if (line.previousSibling) line.before('\n')
}

/**
 * Converts a table row to one line, since messages have no tables. If a cell contains more than a line, as in emails
 * that use tables for layout, all lines are kept.
 */
function flattenRow(row: Element) {
  const cells = [...row.children].filter(cell => !isBlank(cell))
  if (!cells.every(({ children: [first, ...others] }) => first?.matches('p') && !others.length)) {
    row.replaceChildren(...cells.flatMap(cell => [...cell.childNodes]))
    return
  }
  const line = row.ownerDocument.createElement('p')
  for (const cell of cells) line.append(...(line.hasChildNodes() ? [' '] : []), ...cell.firstChild!.childNodes)
  row.replaceChildren(line)
}

function normalizeBlock(block: HTMLElement) {
  const { tagName } = block
  if (tagName === 'PRE') normalizeCode(block)
  else if (tagName === 'SUMMARY') for (const end of block.querySelectorAll('br')) end.replaceWith(' ')
  else if (!block.matches(LINES)) normalizeBlocks(block)
  else if ([...block.childNodes].some(isBlock)) {
    normalizeBlocks(block, tagName)
    block.replaceWith(...block.childNodes)
  } else splitAtBreaks(block)

  if (tagName === 'TR') flattenRow(block)
  if (block.matches(BLOCKS) && !block.matches(SUPPORTED)) block.replaceWith(...block.childNodes)
}

/** Keeps only the blocks that a message supports, and puts each line into a block of its own. */
export function normalizeBlocks(parent: HTMLElement, lineTag = 'p') {
  const lines: HTMLElement[] = []
  let line: HTMLElement | null = null
  for (const node of [...parent.childNodes])
    if (isBlock(node)) {
      line = null
      normalizeBlock(node)
    } else {
      if (!line) {
        line = parent.ownerDocument.createElement(lineTag)
        node.before(line)
        lines.push(line)
      }
      line.append(node)
    }
  for (const loose of lines)
    if (takesNoSpace(loose)) loose.remove()
    else splitAtBreaks(loose)
}
