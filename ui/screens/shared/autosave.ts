import { computed, reactive, ref, watch } from 'vue'
import { isConnectionLoss } from '#client/util/describeError.ts'
import { markUnsavedUntil } from '#ui/kit/forms/unsavedTexts.ts'
import { useSubmission } from '#ui/kit/forms/useSubmission.ts'

/**
 * Saves the new value of a control in the background, and shows an alert on failure. Switches and menus show the stored
 * value, so they reset by themselves if the server refuses the new one.
 */
export async function saveOrAlert(save: () => Promise<unknown>) {
  const { submit, submissionError } = useSubmission({ alertOnError: true })
  await submit(save)
  return submissionError.value === null
}

/**
 * Provides the text of a field that saves itself. The typed text stays, even if the server refuses it. After a
 * connection loss, `isUnsaved` is true: the field then emits its text again the next time it loses the focus.
 */
export function useAutosavedText(stored: () => string, save: (text: string) => Promise<unknown>) {
  const text = ref(stored())
  const isUnsaved = ref(false)
  let isRefused = false
  let lastSent = ''
  let pendingSaves = 0
  let lastSave = Promise.resolve()
  function show(value: string) {
    text.value = value
    isUnsaved.value = isRefused = false
  }
  watch(stored, value => {
    if (!pendingSaves && ((!isUnsaved.value && !isRefused) || value === text.value)) show(value)
  })
  async function send(value: string) {
    lastSent = value
    pendingSaves++
    let isLost = false
    const saving = saveOrAlert(() =>
      save(value).catch(error => {
        isLost = isConnectionLoss(error)
        throw error
      }),
    )
    const isSaved = await markUnsavedUntil(saving)
    pendingSaves--
    if (pendingSaves) return
    if (isSaved) return show(stored())
    isUnsaved.value = isLost
    isRefused = !isLost
  }
  function commit(value: string) {
    text.value = value
    if (value !== (pendingSaves ? lastSent : stored())) lastSave = send(value)
    else if (!pendingSaves) show(value)
  }
  /** Retries a failed save, waits for the server's response and returns whether the text is saved. */
  async function flush() {
    if (isUnsaved.value || isRefused) commit(text.value)
    await lastSave
    return !isUnsaved.value && !isRefused
  }
  return reactive({ text: computed({ get: () => text.value, set: commit }), isUnsaved, flush })
}

/** Saves the remaining texts of a form, and returns whether all are saved and the form can close. */
export async function flushAutosavedTexts(...texts: ReturnType<typeof useAutosavedText>[]) {
  return !(await Promise.all(texts.map(text => text.flush()))).includes(false)
}
