import { type Editor, wrappingInputRule } from '@tiptap/core'
import { OrderedList } from '@tiptap/extension-list'
import { NodeName } from '../model/names.ts'

/** Whether the line at the caret directly follows a list that ends with the previous number. */
function continuesList({ state }: Editor, number: number) {
  const { $from } = state.selection
  const before = $from.depth ? state.doc.resolve($from.before()).nodeBefore : null
  return before?.type.name === NodeName.OrderedList && before.childCount + 1 === number
}

/**
 * A numbered list, which always starts at 1, since the sent format can't store another start. Other typed numbers stay
 * text, unless they continue the list above.
 */
export const orderedList = OrderedList.extend({
  addAttributes: () => ({ start: { default: 1, rendered: false, parseHTML: () => 1 } }),
  addInputRules() {
    const { editor, type } = this
    return [
      wrappingInputRule({
        find(text) {
          const [written, number] = /^(\d+)\.\s$/.exec(text) ?? []
          if (!written || (number !== '1' && !continuesList(editor, Number(number)))) return null
          return { index: 0, text: written, data: { number: Number(number) } }
        },
        type,
        joinPredicate: (match, list) => list.childCount + 1 === match.data!.number,
      }),
    ]
  },
  /** Keeps numbered lines as text when they are pasted as plain text. */
  addProseMirrorPlugins: () => [],
})
