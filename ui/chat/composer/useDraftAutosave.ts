import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { useDebounceFn } from '@vueuse/core'
import { onBeforeUnmount, type Ref, watch } from 'vue'
import { onBeforeRouteLeave } from 'vue-router'
import type * as P from '#protocol'
import { useDraftStore } from '#client/stores/draft.ts'

/**
 * Delay after the last keystroke before a draft is saved, and maximum delay while the user keeps typing, in
 * milliseconds. Saving only at the end would lose the text in a crash.
 */
const SAVE_DELAY = 1000
const MAX_SAVE_DELAY = 5000

/**
 * Saves a text while the user edits it. Unchanged text isn't saved, since it could overwrite a draft from another
 * window.
 */
export function useDraftAutosave(
  editor: Readonly<Ref<Editor | null>>,
  shown: Readonly<Ref<P.Display.Element | null>>,
  save: () => void,
) {
  /** Document that was last shown or saved. */
  let unchangedDocument: Node | undefined
  const markUnchanged = () => (unchangedDocument = editor.value?.state.doc)
  function saveIfChanged() {
    if (!editor.value || editor.value.state.doc === unchangedDocument) return
    markUnchanged()
    save()
  }
  const saveSoon = useDebounceFn(saveIfChanged, SAVE_DELAY, { maxWait: MAX_SAVE_DELAY })

  // Runs synchronously, before the user can type in a new editor.
  watch(
    editor,
    (now, _, onCleanup) => {
      markUnchanged()
      now?.on('update', saveSoon)
      onCleanup(() => now?.off('update', saveSoon))
    },
    { flush: 'sync', immediate: true },
  )
  watch(shown, markUnchanged, { flush: 'post' })
  const stop = useDraftStore().onSaveRequest(saveIfChanged)
  onBeforeRouteLeave(saveIfChanged)
  onBeforeUnmount(() => {
    saveIfChanged()
    stop()
  })
  return saveIfChanged
}
