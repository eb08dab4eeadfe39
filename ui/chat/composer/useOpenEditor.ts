import type { Editor } from '@tiptap/core'
import { onBeforeUnmount, type Ref, watch } from 'vue'
import { useBusEvent } from '#ui/kit/base/eventBus.ts'
import { injectChatWindowContext } from '../context.ts'
import { INSERTIONS } from './insertions.ts'

/** Makes a composer's editor known to its chat window, and adds to it what other parts of the page ask for. */
export function useOpenEditor(editor: Readonly<Ref<Editor | null>>) {
  const context = injectChatWindowContext()
  // The next composer may have brought its own editor before this one goes.
  watch(editor, (now, before) => {
    if (context && (now || context.editor.value === before)) context.editor.value = now
  })
  onBeforeUnmount(() => {
    if (context && context.editor.value === editor.value) context.editor.value = null
  })
  for (const { event, run } of INSERTIONS) useBusEvent(event, () => editor.value && run(editor.value))
}
