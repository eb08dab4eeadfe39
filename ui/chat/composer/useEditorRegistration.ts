import type { Editor } from '@tiptap/core'
import { onBeforeUnmount, type Ref, watch } from 'vue'
import { useBusEvent } from '#ui/kit/base/eventBus.ts'
import { injectChatWindowContext } from '../context.ts'
import { INSERTIONS } from './insertions.ts'

/** Registers a composer's editor in its chat window, and inserts content that other components request. */
export function useEditorRegistration(editor: Readonly<Ref<Editor | null>>) {
  const context = injectChatWindowContext()
  // The next composer may register its editor before this one is removed.
  watch(editor, (now, before) => {
    if (context && (now || context.editor.value === before)) context.editor.value = now
  })
  onBeforeUnmount(() => {
    if (context && context.editor.value === editor.value) context.editor.value = null
  })
  for (const { event, run } of INSERTIONS) useBusEvent(event, () => editor.value && run(editor.value))
}
