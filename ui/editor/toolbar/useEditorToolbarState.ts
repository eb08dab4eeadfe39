import type { Editor } from '@tiptap/core'
import type { ComputedRef, Ref } from 'vue'
import { unbuilt } from '../../unbuilt.ts'
import type { Format } from './formats.ts'

type Flag =
  | 'canChangeBackgroundColor'
  | 'canChangeFontColor'
  | 'canRedo'
  | 'canUndo'
  | `canToggle${Format}`
  | `is${Format}`
type Action = 'addEmoji' | 'addGif' | 'addImage' | 'redo' | 'undo' | `toggle${Format}`
export type EditorToolbarState = { [F in Flag]: ComputedRef<boolean> } & { [A in Action]: () => void }

/** What can be done at the selection, what holds there, and the doing. Everything is off without an editor. */
export const useEditorToolbarState: (editor: Readonly<Ref<Editor | null | undefined>>) => EditorToolbarState = unbuilt
