import { useAppLayoutStore } from '../base/appLayout.ts'
import ConfirmDelete from './ConfirmDelete.vue'

interface Options {
  async?: boolean
  deleteIcon?: string | null
  deletePrompt?: string | null
}

/** Opens a dialog that asks for confirmation before something is deleted. `onDelete` must close the dialog. */
export function openConfirmDelete(
  title: string,
  prompt: string | string[] | (() => string | string[]),
  onDelete: (close: () => void) => unknown,
  { async = false, deleteIcon = null, deletePrompt = null }: Options = {},
) {
  useAppLayoutStore().setOverlay(ConfirmDelete, { title, prompt, onDelete, async, deleteIcon, deletePrompt })
}
