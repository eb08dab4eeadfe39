import { type AnyExtension, type Command, type Editor, Extension, type Range } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { PluginKey, Selection } from '@tiptap/pm/state'
import { Suggestion } from '@tiptap/suggestion'
import { filterBySearch } from '#client/util/lists.ts'
import { SLASH_LIST_PRIORITY } from '../commands/sendKeymaps.ts'
import { suggestionPopup } from '../commands/suggestionPopup.ts'
import { NodeName } from '../model/names.ts'
import CommandList from './CommandList.vue'
import { type CommandListItem, itemsFor } from './items.ts'

/** Opens the list of blocks when "/" is typed. */
export const commandList: AnyExtension = Extension.create({
  name: 'commandList',
  priority: SLASH_LIST_PRIORITY,
  addProseMirrorPlugins() {
    return [
      Suggestion<CommandListItem>({
        editor: this.editor,
        char: '/',
        pluginKey: new PluginKey('commandList'),
        items: ({ editor, query }) => filterBySearch(itemsFor(editor), query, ({ title }) => title),
        command: ({ editor, range, props }) => choose(editor, range, props),
        /** In code, a slash is a slash. */
        allow: ({ state, range }) => !state.doc.resolve(range.from).parent.type.spec.code,
        render: suggestionPopup(CommandList),
      }),
    ]
  },
})

/**
 * Where a chosen block goes once what was typed to find it is gone. A summary holds text alone, so there it comes after
 * the list.
 */
function placeFor(doc: Node, { from, to }: Range) {
  const $from = doc.resolve(from)
  if ($from.parent.type.name === NodeName.DetailsSummary) return $from.after(-1) - (to - from)
  const isBeforeText = !$from.parentOffset && to < $from.end()
  return isBeforeText ? $from.before() : from
}

/** Puts the chosen item in the place of what was typed to find it. Typing goes on in a new block. */
function choose(editor: Editor, range: Range, item: CommandListItem) {
  const chain = editor.chain().focus().deleteRange(range)
  if (item.type === 'block')
    chain.insertContentAt(placeFor(editor.state.doc, range), item.getJSONContent()).command(goIntoInserted)
  chain.run()
  if (item.type === 'custom') item.onSelect(editor)
}

/** In an item of a list, an empty line may come before the block, since each item begins with one. */
const goIntoInserted: Command = ({ tr }) => {
  let [start, end] = [0, 0]
  tr.mapping.maps.at(-1)?.forEach((_from, _to, newStart, newEnd) => void ([start, end] = [newStart, newEnd]))
  const $start = tr.doc.resolve(start)
  const block = $start.parent.isTextblock ? $start.after() : end - (tr.doc.resolve(end).nodeBefore?.nodeSize ?? 0)
  const caret = Selection.findFrom(tr.doc.resolve(block), 1, true)
  if (caret) tr.setSelection(caret)
  return true
}
