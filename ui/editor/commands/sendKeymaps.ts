import { type AnyExtension, type Editor, Extension } from '@tiptap/core'
import { type MaybeRef, unref } from 'vue'
import { TOOLTIP_LAYER_ID } from '#ui/kit/base/layers.ts'
import { isEditorEmpty } from '../model/document.ts'

/** Keys go to the highest first; the toolkit's own stand at 100. */
export const SLASH_LIST_PRIORITY = 102
const ENTER_TO_SEND_PRIORITY = 101
const BREAK_PRIORITY = 102

/** The list of members takes Enter while it has somebody to choose. */
const isChoosingMention = () =>
  Boolean(document.querySelector(`#${TOOLTIP_LAYER_ID} .mention-list .mention-list__option`))

/** Enter sends where it may, and Shift or Mod with it always gives a new paragraph. */
export function sendKeymaps(onSend: () => void, enabled: MaybeRef<boolean> = true): AnyExtension[] {
  return [
    Extension.create({
      name: 'EnterToSend',
      priority: ENTER_TO_SEND_PRIORITY,
      addKeyboardShortcuts: () => ({
        Enter({ editor }) {
          if (!unref(enabled) || isChoosingMention() || isEditorEmpty(editor)) return false
          onSend()
          return true
        },
      }),
    }),
    Extension.create({
      name: 'ModEnterForBreak',
      priority: BREAK_PRIORITY,
      addKeyboardShortcuts: () => ({ 'Shift-Enter': insertEmptyParagraph, 'Mod-Enter': insertEmptyParagraph }),
    }),
  ]
}

/** What stands behind the caret goes into the new paragraph. */
export function insertEmptyParagraph({ editor }: { editor: Editor }) {
  editor.commands.splitBlock()
  return true
}
