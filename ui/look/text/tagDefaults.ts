import type { TextStyle } from './types.ts'

const inline: Partial<TextStyle> = { display: 'inline' }
const block: Partial<TextStyle> = { display: 'block' }
const bold: Partial<TextStyle> = { ...inline, fontWeight: 700 }
const italic: Partial<TextStyle> = { ...inline, fontStyle: 'italic' }
const struck: Partial<TextStyle> = { ...inline, textDecorationLine: 'line-through' }
const heading = (fontSize: number): Partial<TextStyle> => ({ ...block, fontSize, fontWeight: 700 })

/**
 * Default styles by tag. A font size below 10 is a multiple of the parent's font size; a negative margin or line height
 * is a multiple of the element's own font size.
 */
export const tagDefaultStyles: ReadonlyMap<string, Partial<TextStyle>> = new Map(
  Object.entries({
    span: inline,
    a: inline,
    spoiler: inline,
    strong: bold,
    b: bold,
    em: italic,
    i: italic,
    cite: italic,
    u: { ...inline, textDecorationLine: 'underline' },
    s: struck,
    strike: struck,
    del: struck,
    sub: { ...inline, verticalAlign: 'sub', fontSize: 0.83 },
    sup: { ...inline, verticalAlign: 'super', fontSize: 0.83 },
    code: { ...inline, fontFamily: 'monospace' },
    br: inline,
    p: { ...block, marginBottom: -0.4 },
    div: block,
    blockquote: block,
    h1: { ...heading(2), lineHeight: -1.2, marginBottom: -0.3 },
    h2: heading(1.5),
    h3: heading(1.17),
    h4: heading(1),
    h5: heading(0.83),
    h6: heading(0.67),
    ul: { ...block, listStyleType: 'disc' },
    ol: { ...block, listStyleType: 'decimal' },
    li: { display: 'list-item' },
    pre: { ...block, whiteSpace: 'pre', fontFamily: 'monospace' },
    table: { display: 'table' },
    tr: { display: 'table-row' },
    td: { display: 'table-cell' },
    th: { display: 'table-cell', fontWeight: 700 },
  }),
)

export const isInlineTag = (tag: string) => tagDefaultStyles.get(tag)?.display?.startsWith('inline') ?? false
