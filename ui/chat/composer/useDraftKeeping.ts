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
const REST = 1000
const LONGEST = 5000

/**
 * Saves a text while the user edits it. Unchanged text isn't saved, since it could overwrite a draft from another
 * window.
 */
export function useDraftKeeping(
  editor: Readonly<Ref<Editor | null>>,
  shown: Readonly<Ref<P.Display.Element | null>>,
  keep: () => void,
) {
  /** Document that was last shown or saved. */
  let known: Node | undefined
  const markKnown = () => (known = editor.value?.state.doc)
  function keepWritten() {
    if (!editor.value || editor.value.state.doc === known) return
    markKnown()
    keep()
  }
  const keepSoon = useDebounceFn(keepWritten, REST, { maxWait: LONGEST })

  // Runs synchronously, before the user can type in a new editor.
  watch(
    editor,
    (now, _, onCleanup) => {
      markKnown()
      now?.on('update', keepSoon)
      onCleanup(() => now?.off('update', keepSoon))
    },
    { flush: 'sync', immediate: true },
  )
  watch(shown, markKnown, { flush: 'post' })
  const stop = useDraftStore().onKeep(keepWritten)
  onBeforeRouteLeave(keepWritten)
  onBeforeUnmount(() => {
    keepWritten()
    stop()
  })
  return keepWritten
}
