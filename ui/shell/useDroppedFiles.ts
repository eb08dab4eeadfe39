import { useEventListener } from '@vueuse/core'
import { droppedFiles, refuseFiles } from '#ui/kit/forms/files.ts'

/** Handles dropped files that no component accepts. Otherwise the browser would leave the page to open them. */
export function useDroppedFiles() {
  const isForField = ({ target }: Event) => target instanceof Element && target.closest('input[type=file]') !== null
  useEventListener(window, 'dragover', event => {
    if (event.defaultPrevented || !event.dataTransfer?.types.includes('Files') || isForField(event)) return
    event.preventDefault()
    event.dataTransfer.dropEffect = 'copy'
  })
  useEventListener(window, 'drop', event => {
    if (event.defaultPrevented || !event.dataTransfer?.types.includes('Files') || isForField(event)) return
    event.preventDefault()
    const files = droppedFiles(event)
    if (files.length) refuseFiles(files)
  })
}
