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
        /** In code, "/" is only text. */
        allow: ({ state, range }) => !state.doc.resolve(range.from).parent.type.spec.code,
        render: suggestionPopup(CommandList),
      }),
    ]
  },
})

/**
 * Returns the position for a chosen block after the text that was typed to find it is deleted. A summary can contain
 * only text, so there the block goes after the toggle list.
 */
function placeFor(doc: Node, { from, to }: Range) {
  const $from = doc.resolve(from)
  if ($from.parent.type.name === NodeName.DetailsSummary) return $from.after(-1) - (to - from)
  const isBeforeText = !$from.parentOffset && to < $from.end()
  return isBeforeText ? $from.before() : from
}

/** Replaces the text that was typed to find an item with the item. In a new block, typing continues inside it. */
function choose(editor: Editor, range: Range, item: CommandListItem) {
  const chain = editor.chain().focus().deleteRange(range)
  if (item.type === 'block')
    chain.insertContentAt(placeFor(editor.state.doc, range), item.getJSONContent()).command(goIntoInserted)
  chain.run()
  if (item.type === 'custom') item.onSelect(editor)
}

/**
 * Moves the caret into the inserted block. In a list item, an empty line may precede it, since each item starts with a
 * paragraph.
 */
const goIntoInserted: Command = ({ tr }) => {
  let [start, end] = [0, 0]
  tr.mapping.maps.at(-1)?.forEach((_from, _to, newStart, newEnd) => void ([start, end] = [newStart, newEnd]))
  const $start = tr.doc.resolve(start)
  const block = $start.parent.isTextblock ? $start.after() : end - (tr.doc.resolve(end).nodeBefore?.nodeSize ?? 0)
  const caret = Selection.findFrom(tr.doc.resolve(block), 1, true)
  if (caret) tr.setSelection(caret)
  return true
}
