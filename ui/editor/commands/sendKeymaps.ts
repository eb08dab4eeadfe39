import { type AnyExtension, Extension } from '@tiptap/core'
import { type MaybeRef, unref } from 'vue'
import { TOOLTIP_LAYER_ID } from '#ui/kit/base/layers.ts'
import { isEditorEmpty } from '../model/document.ts'
import { JSONContentBuilder } from '../model/jsonContentBuilder.ts'
import { NodeName } from '../model/names.ts'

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

/** The paragraph after the caret's; what stands behind the caret goes with it. */
export function insertEmptyParagraph({ editor }: { editor: import('@tiptap/core').Editor }) {
  const split = editor.commands.first(({ commands }) => [
    () => commands.splitListItem(NodeName.ListItem),
    () => commands.splitBlock(),
  ])
  if (!split) editor.commands.insertContent(JSONContentBuilder.createParagraph())
  return true
}
