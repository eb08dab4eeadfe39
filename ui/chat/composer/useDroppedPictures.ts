import { useEventListener } from '@vueuse/core'
import { nextTick } from 'vue'
import { useChatStore } from '#client/stores/chat.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { droppedFiles, filterPictures } from '#ui/kit/forms/files.ts'
import type { ChatWindowContext } from '../context.ts'

/** Adds pictures to the composer when they are dropped elsewhere on the page. */
export function useDroppedPictures({ editor, handler }: Pick<ChatWindowContext, 'editor' | 'handler'>) {
  const [chatStore, layout] = [useChatStore(), useAppLayoutStore()]
  useEventListener(document, 'drop', async event => {
    const files = droppedFiles(event)
    const isInDialog = event.target instanceof Element && event.target.closest('[role=dialog]')
    if (event.defaultPrevented || !files.length || isInDialog || !handler.value.canSendMessages) return
    event.preventDefault()
    const pictures = filterPictures(files)
    if (!pictures.length) return
    // In narrow windows, the same composer edits messages, so it's already open during an edit.
    if (!layout.isMobile || chatStore.editingMessage === null) chatStore.composingMessage = true
    await nextTick()
    for (const picture of pictures) editor.value?.commands.uploadImage(picture)
  })
}
