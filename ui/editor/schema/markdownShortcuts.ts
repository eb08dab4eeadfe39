import { type AnyExtension, Extension, InputRule, markInputRule } from '@tiptap/core'
import type { MarkType, Node } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { CJK_RANGES, startsWithCJK } from '../model/cjk.ts'
import { MarkName } from '../model/names.ts'

/** Markdown delimiters, each with the format for text between two of them. */
const DELIMITERS = [
  ['**', MarkName.Bold],
  ['*', MarkName.Italic],
  ['_', MarkName.Italic],
  ['~~', MarkName.Strike],
] as const

/** Removes Tiptap's own input rules for Markdown delimiters, which also match characters that aren't delimiters. */
export const withoutDelimiterRules = (given: AnyExtension) =>
  DELIMITERS.some(([, name]) => name === given.name) ? given.extend({ addInputRules: () => [] }) : given

/**
 * Matches text and its delimiters at the start of a word. `*.c` and `/*` start file names and code comments instead.
 */
function enclosedBy(delimiter: string) {
  const character = delimiter[0]
  const pattern = `[${character}]{${delimiter.length}}`
  return new RegExp(
    `(?<=^|[\\s\\p{Ps}\\p{Pi}"'])${pattern}(?![\\s./])([^${character}]*[^\\s${character}])${pattern}(?<!/\\*)$`,
    'u',
  )
}

/** Pattern of a backtick that can open inline code. In "don`t", it is an apostrophe. */
export const OPENING_BACKTICK = `(?<!(?![${CJK_RANGES}])[\\p{L}\\p{N}\`])\``

/**
 * Matches inline code whose closing backtick isn't typed yet. Its characters must stay as they are. A backtick before a
 * space opens no code.
 */
const OPEN_CODE = new RegExp(`${OPENING_BACKTICK}(?!\\s)[^\`]*$`, 'u')

/** Text that was just formatted, without its delimiters. */
interface Formatted {
  from: number
  to: number
  delimiter: string
  type: MarkType
}
const key = new PluginKey<Formatted | null>('markdownShortcuts')

function delimiterRule(delimiter: string, type: MarkType) {
  const { find, handler } = markInputRule({ find: enclosedBy(delimiter), type })
  return new InputRule({
    find,
    handler(typed) {
      const { range, match, state } = typed
      if (OPEN_CODE.test(match.input!.slice(0, match.index))) return null
      const before = key.getState(state)
      // A second delimiter right after the closing one belongs to a word, as in `a__b`.
      if (before?.delimiter === delimiter && before.to === range.to - 1) return null
      const formatted: Formatted = { from: range.from, to: range.from + match[1]!.length, delimiter, type }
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
const isJoined = (word: string, delimiter: string, isComposed: boolean) =>
  /[\p{L}\p{N}]/u.test(word) && !(delimiter === '**' && (isComposed || startsWithCJK(word)))

/**
 * Formats text that is typed between delimiters. If the word continues after them, as in `_a_b`, they are part of it
 * and are restored.
 */
export const markdownShortcuts = Extension.create({
  name: 'markdownShortcuts',
  addInputRules() {
    return DELIMITERS.map(([delimiter, name]) => delimiterRule(delimiter, this.editor.schema.marks[name]!))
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
        const { from, to, delimiter, type } = formatted
        const isComposed = transactions.some(tr => tr.getMeta('composition'))
        if (!isJoined(wordFrom(state.doc, to), delimiter, isComposed)) return null
        return state.tr
          .removeMark(from, to, type)
          .insertText(delimiter, to)
          .insertText(delimiter, from)
          .setMeta(key, null)
      },
    }),
  ],
})
