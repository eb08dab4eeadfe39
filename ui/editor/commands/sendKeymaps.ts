import { type AnyExtension, type Editor, Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'
import { type MaybeRef, unref } from 'vue'
import { TOOLTIP_LAYER_ID } from '#ui/kit/base/layers.ts'
import { isEditorEmpty } from '../model/document.ts'
import { isBeginningCode } from './codeBlocks.ts'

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
          if (isBreaking || !unref(enabled) || isChoosingMention() || isEditorEmpty(editor)) return false
          if (isBeginningCode(editor.state.doc)) return false
          onSend()
          return true
        },
      }),
    }),
    Extension.create({
      name: 'ModEnterForBreak',
      priority: BREAK_PRIORITY,
      addKeyboardShortcuts: () => ({ 'Shift-Enter': insertEmptyParagraph, 'Mod-Enter': insertEmptyParagraph }),
      /** Whoever still holds the Enter that has chosen from a list, or sent a text, means nothing more by it. */
      addProseMirrorPlugins: () => [
        new Plugin({ props: { handleKeyDown: (_, { key, repeat }) => repeat && key === 'Enter' && unref(enabled) } }),
      ],
    }),
  ]
}

let isBreaking = false

/** Does what Enter does where it sends nothing, in a list, code or a toggle list, too. */
export function insertEmptyParagraph({ editor: { view } }: { editor: Editor }) {
  isBreaking = true
  try {
    const enter = new KeyboardEvent('keydown', { key: 'Enter' })
    view.someProp('handleKeyDown', handle => handle(view, enter))
  } finally {
    isBreaking = false
  }
  return true
}
