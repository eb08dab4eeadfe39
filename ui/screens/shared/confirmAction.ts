import { openConfirmDelete } from '#ui/kit/prompts/openConfirmDelete.ts'

interface ConfirmedAction {
  title: string
  prompt: Parameters<typeof openConfirmDelete>[1]
  /** Label of the confirm button; by default "Delete". */
  label?: string
  run(): Promise<unknown>
}

/**
 * Asks for confirmation before an action. The dialog stays open while the action runs and after a failure, so that the
 * user can try again.
 */
export function confirmAction({ title, prompt, label, run }: ConfirmedAction) {
  const runAndClose = async (close: () => void) => {
    await run()
    close()
  }
  openConfirmDelete(title, prompt, runAndClose, { async: true, deletePrompt: label ?? null })
}
