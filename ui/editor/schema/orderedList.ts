import { type Editor, wrappingInputRule } from '@tiptap/core'
import { OrderedList } from '@tiptap/extension-list'
import { NodeName } from '../model/names.ts'

/** Whether the line at the caret stands right below a list that has come to the number before this one. */
function continuesList({ state }: Editor, number: number) {
  const { $from } = state.selection
  const before = $from.depth ? state.doc.resolve($from.before()).nodeBefore : null
  return before?.type.name === NodeName.OrderedList && before.childCount + 1 === number
}

/** What is sent counts every list from 1. So only a 1 begins one, and every other number stays text. */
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
  /** Numbered lines that are pasted as text stay text. */
  addProseMirrorPlugins: () => [],
})
