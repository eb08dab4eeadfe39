import { computed, ref, watch } from 'vue'
import { useSubmission } from '#ui/kit/forms/useSubmission.ts'

/**
 * Saves what a control has just been set to. Nobody waits for it: the user hears of a refusal by an alert.
 * Switches and choices show the stored value, so a refused one goes back by itself.
 */
export async function saveInPlace(save: () => Promise<unknown>) {
  const { submit, submissionError } = useSubmission({ alertOnError: true })
  await submit(save)
  return submissionError.value === null
}

/** The text of a field that saves itself. What was typed stays, also when it was refused. */
export function useSavedText(stored: () => string, save: (text: string) => Promise<unknown>) {
  const text = ref(stored())
  let sent = ''
  let waiting = 0
  watch(stored, value => {
    if (!waiting) text.value = value
  })
  async function commit(value: string) {
    text.value = value
    if (value === (waiting ? sent : stored())) return
    sent = value
    waiting++
    const saved = await saveInPlace(() => save(value))
    waiting--
    if (saved && !waiting) text.value = stored()
  }
  return computed({ get: () => text.value, set: commit })
}
