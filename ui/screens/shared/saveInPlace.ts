import { computed, reactive, ref, watch } from 'vue'
import { isConnectionLoss } from '#client/util/describeError.ts'
import { countUntilAnswered } from '#ui/kit/forms/unsavedTexts.ts'
import { useSubmission } from '#ui/kit/forms/useSubmission.ts'

/**
 * Saves what a control has just been set to. Nobody waits for it: the user hears of a failure by an alert.
 * Switches and choices show the stored value, so a refused one goes back by itself.
 */
export async function saveInPlace(save: () => Promise<unknown>) {
  const { submit, submissionError } = useSubmission({ alertOnError: true })
  await submit(save)
  return submissionError.value === null
}

/**
 * The text of a field that saves itself. What was typed stays, also when it was refused. When the connection was lost,
 * it is `isUnsaved`: a field that is told so hands it over again when it is left again.
 */
export function useSavedText(stored: () => string, save: (text: string) => Promise<unknown>) {
  const text = ref(stored())
  const isUnsaved = ref(false)
  let isRefused = false
  let sent = ''
  let waiting = 0
  let lastSave = Promise.resolve()
  function show(value: string) {
    text.value = value
    isUnsaved.value = isRefused = false
  }
  watch(stored, value => {
    if (!waiting && ((!isUnsaved.value && !isRefused) || value === text.value)) show(value)
  })
  async function send(value: string) {
    sent = value
    waiting++
    let isLost = false
    const saving = saveInPlace(() =>
      save(value).catch(error => {
        isLost = isConnectionLoss(error)
        throw error
      }),
    )
    const isSaved = await countUntilAnswered(saving)
    waiting--
    if (waiting) return
    if (isSaved) return show(stored())
    isUnsaved.value = isLost
    isRefused = !isLost
  }
  function commit(value: string) {
    text.value = value
    if (value !== (waiting ? sent : stored())) lastSave = send(value)
    else if (!waiting) show(value)
  }
  /** Whether all is saved, once the server has answered. What failed before is tried again. */
  async function finish() {
    if (isUnsaved.value || isRefused) commit(text.value)
    await lastSave
    return !isUnsaved.value && !isRefused
  }
  return reactive({ text: computed({ get: () => text.value, set: commit }), isUnsaved, finish })
}

/** Whether a form of such texts has nothing left to save, and may close. */
export async function finishTexts(...texts: ReturnType<typeof useSavedText>[]) {
  return !(await Promise.all(texts.map(text => text.finish()))).includes(false)
}
