import type { KeyboardShortcutCommand } from '@tiptap/core'
import NodeRange, { isNodeRangeSelection } from '@tiptap/extension-node-range'

/**
 * Selects whole blocks. Shift with an arrow key extends a block selection by a block, and a text selection by a line.
 */
export const blockSelection = NodeRange.extend({
  addKeyboardShortcuts() {
    const keys = this.parent?.() ?? {}
    const fromBlocks =
      (key: string): KeyboardShortcutCommand =>
      given =>
        isNodeRangeSelection(given.editor.state.selection) && keys[key]!(given)
    return { ...keys, ...Object.fromEntries(['Shift-ArrowUp', 'Shift-ArrowDown'].map(key => [key, fromBlocks(key)])) }
  },
}).configure({ depth: 0 })
