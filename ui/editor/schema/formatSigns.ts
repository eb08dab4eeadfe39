import { type AnyExtension, Extension, InputRule, markInputRule } from '@tiptap/core'
import type { MarkType, Node } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { MarkName } from '../model/names.ts'
import { beginsUnspaced } from '../model/unspaced.ts'

/** Markdown delimiters, each with the format for text between two of them. */
const SIGNS = [
  ['**', MarkName.Bold],
  ['*', MarkName.Italic],
  ['_', MarkName.Italic],
  ['~~', MarkName.Strike],
] as const

/** Removes Tiptap's own input rules for Markdown delimiters, which also match characters that aren't delimiters. */
export const withoutSigns = (given: AnyExtension) =>
  SIGNS.some(([, name]) => name === given.name) ? given.extend({ addInputRules: () => [] }) : given

/**
 * Matches text and its delimiters at the start of a word. `*.c` and `/*` start file names and code comments instead.
 */
function enclosedBy(sign: string) {
  const letter = sign[0]
  const signs = `[${letter}]{${sign.length}}`
  return new RegExp(
    `(?<=^|[\\s\\p{Ps}\\p{Pi}"'])${signs}(?![\\s./])([^${letter}]*[^\\s${letter}])${signs}(?<!/\\*)$`,
    'u',
  )
}

/** Text that was just formatted, without its delimiters. */
interface Formatted {
  from: number
  to: number
  sign: string
  type: MarkType
}
const key = new PluginKey<Formatted | null>('formatSigns')

function signRule(sign: string, type: MarkType) {
  const { find, handler } = markInputRule({ find: enclosedBy(sign), type })
  return new InputRule({
    find,
    handler(typed) {
      const { range, match, state } = typed
      const before = key.getState(state)
      // A second delimiter right after the closing one belongs to a word, as in `a__b`.
      if (before?.sign === sign && before.to === range.to - 1) return null
      const formatted: Formatted = { from: range.from, to: range.from + match[1]!.length, sign, type }
      state.tr.setMeta(key, formatted)
      return handler(typed)
    },
  })
}

function wordFrom(doc: Node, at: number) {
  const { parent, parentOffset } = doc.resolve(at)
  return /^\S*/.exec(parent.textBetween(parentOffset, parent.content.size, '', ' '))![0]
}

/**
 * Whether a word continues after the closing delimiter. In a script without spaces, another word may follow bold text
 * directly, and starts with any letters while it is composed. This applies only to `**`, since the other delimiters
 * also occur in file names there, and `~~` prolongs a vowel.
 */
const isJoined = (word: string, sign: string, isComposed: boolean) =>
  /[\p{L}\p{N}]/u.test(word) && !(sign === '**' && (isComposed || beginsUnspaced(word)))

/**
 * Formats text that is typed between delimiters. If the word continues after them, as in `_a_b`, they are part of it
 * and are restored.
 */
export const formatSigns = Extension.create({
  name: 'formatSigns',
  addInputRules() {
    return SIGNS.map(([sign, name]) => signRule(sign, this.editor.schema.marks[name]!))
  },
  addProseMirrorPlugins: () => [
    new Plugin<Formatted | null>({
      key,
      state: {
        init: () => null,
        apply(tr, before, _, { doc, selection: { head } }) {
          const formatted = tr.getMeta(key)
          if (formatted !== undefined || !before) return formatted ?? null
          const [from, to] = [tr.mapping.map(before.from), tr.mapping.map(before.to, -1)]
          const isOpen = from < to && head >= to && head <= to + wordFrom(doc, to).length
          return isOpen && doc.rangeHasMark(from, to, before.type) ? { ...before, from, to } : null
        },
      },
      appendTransaction(transactions, _, state) {
        const formatted = key.getState(state)
        if (!formatted) return null
        const { from, to, sign, type } = formatted
        const isComposed = transactions.some(tr => tr.getMeta('composition'))
        if (!isJoined(wordFrom(state.doc, to), sign, isComposed)) return null
        return state.tr.removeMark(from, to, type).insertText(sign, to).insertText(sign, from).setMeta(key, null)
      },
    }),
  ],
})
