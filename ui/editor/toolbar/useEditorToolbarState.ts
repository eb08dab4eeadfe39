import type { Editor } from '@tiptap/core'
import { type ComputedRef, computed, type Ref } from 'vue'
import { addPhoto } from '../slash/items.ts'
import { FORMATS, type Format } from './formats.ts'

type Flag =
  | 'canChangeBackgroundColor'
  | 'canChangeFontColor'
  | 'canRedo'
  | 'canUndo'
  | `canToggle${Format}`
  | `is${Format}`
type Action = 'addEmoji' | 'addGif' | 'addImage' | 'redo' | 'undo' | `toggle${Format}`
export type EditorToolbarState = { [F in Flag]: ComputedRef<boolean> } & { [A in Action]: () => void }

/** Any color: whether one can be set doesn't depend on its value. */
const ANY_COLOR = 'rgb(1, 2, 3)'

/**
 * Returns what is possible and active at the selection, and the actions themselves. Without an editor, everything is
 * off.
 */
export function useEditorToolbarState(editor: Readonly<Ref<Editor | null | undefined>>): EditorToolbarState {
  const flag = (holds: (editor: Editor) => boolean) => computed(() => Boolean(editor.value && holds(editor.value)))
  const action = (run: (editor: Editor) => unknown) => () => {
    if (editor.value) run(editor.value)
  }
  const ofFormats = Object.entries(FORMATS).flatMap(([format, { name, run }]) => [
    [`canToggle${format}`, flag(at => run(at.can()))],
    [`is${format}`, flag(at => at.isActive(name))],
    [
      `toggle${format}`,
      action(at =>
        at
          .chain()
          .focus()
          .command(({ commands }) => run(commands))
          .run(),
      ),
    ],
  ])
  return {
    ...(Object.fromEntries(ofFormats) as EditorToolbarState),
    canChangeBackgroundColor: flag(at => at.can().setBackgroundColor(ANY_COLOR)),
    canChangeFontColor: flag(at => at.can().setColor(ANY_COLOR)),
    canRedo: flag(at => at.can().redo()),
    canUndo: flag(at => at.can().undo()),
    addEmoji: action(at => at.commands.requestEmojiSelection()),
    addGif: action(at => at.commands.requestGifSelection()),
    addImage: action(addPhoto),
    redo: action(at => at.commands.redo()),
    undo: action(at => at.commands.undo()),
  }
}
