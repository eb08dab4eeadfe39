import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { useDebounceFn } from '@vueuse/core'
import { onBeforeUnmount, type Ref, watch } from 'vue'
import { onBeforeRouteLeave } from 'vue-router'
import type * as P from '#protocol'
import { useDraftStore } from '#client/stores/draft.ts'

/**
 * A text is kept at the next rest, and also while one types on, since a crash gives no time for it. In milliseconds.
 */
const REST = 1000
const LONGEST = 5000

/** Has a text kept while somebody writes it. An editor that only shows one leaves alone what other windows may have kept. */
export function useDraftKeeping(
  editor: Readonly<Ref<Editor | null>>,
  shown: Readonly<Ref<P.Display.Element | null>>,
  keep: () => void,
) {
  /** The document as it was shown or kept last. */
  let known: Node | undefined
  const markKnown = () => (known = editor.value?.state.doc)
  function keepWritten() {
    if (!editor.value || editor.value.state.doc === known) return
    markKnown()
    keep()
  }
  const keepSoon = useDebounceFn(keepWritten, REST, { maxWait: LONGEST })

  // Runs before anybody can write in a new editor.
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
