import { openConfirmDelete } from '#ui/kit/prompts/openConfirmDelete.ts'

interface ConfirmedAction {
  title: string
  prompt: Parameters<typeof openConfirmDelete>[1]
  /** What the button says; by default that it deletes. */
  label?: string
  run(): Promise<unknown>
}

/** Asks first. The dialog stays open while the action runs, and after a failure, so that the user can try again. */
export function confirmAction({ title, prompt, label, run }: ConfirmedAction) {
  const runAndClose = async (close: () => void) => {
    await run()
    close()
  }
  openConfirmDelete(title, prompt, runAndClose, { async: true, deletePrompt: label ?? null })
}
