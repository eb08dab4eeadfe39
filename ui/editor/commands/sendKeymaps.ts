import { type AnyExtension, type Editor, Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'
import { type MaybeRef, unref } from 'vue'
import { TOOLTIP_LAYER_ID } from '#ui/kit/base/layers.ts'
import { isEditorEmpty } from '../model/document.ts'
import { isCodeFence } from './codeBlocks.ts'

/** Priorities of extensions. The one with the highest priority handles a key first; Tiptap's default is 100. */
export const SLASH_LIST_PRIORITY = 102
const ENTER_TO_SEND_PRIORITY = 101
const BREAK_PRIORITY = 102

/** Whether the list of mentions offers members, so that Enter selects one of them. */
const isChoosingMention = () =>
  Boolean(document.querySelector(`#${TOOLTIP_LAYER_ID} .mention-list .mention-list__option`))

/** Sends the text on Enter if `enabled` is true, and always starts a new paragraph on Shift+Enter and Mod+Enter. */
export function sendKeymaps(onSend: () => void, enabled: MaybeRef<boolean> = true): AnyExtension[] {
  return [
    Extension.create({
      name: 'EnterToSend',
      priority: ENTER_TO_SEND_PRIORITY,
      addKeyboardShortcuts: () => ({
        Enter({ editor }) {
          if (isBreaking || !unref(enabled) || isChoosingMention() || isEditorEmpty(editor)) return false
          if (isCodeFence(editor.state.doc)) return false
          onSend()
          return true
        },
      }),
    }),
    Extension.create({
      name: 'ModEnterForBreak',
      priority: BREAK_PRIORITY,
      addKeyboardShortcuts: () => ({ 'Shift-Enter': insertEmptyParagraph, 'Mod-Enter': insertEmptyParagraph }),
      /** Ignores repeated events of a held Enter key, which has already selected an option or sent a text. */
      addProseMirrorPlugins: () => [
        new Plugin({ props: { handleKeyDown: (_, { key, repeat }) => repeat && key === 'Enter' && unref(enabled) } }),
      ],
    }),
  ]
}

let isBreaking = false

/** Does what Enter does when it doesn't send the text, also in a list, code or a toggle list. */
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
