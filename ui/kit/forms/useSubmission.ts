import { getCurrentScope, nextTick, onScopeDispose, ref, watch, type WatchSource } from 'vue'
import { useAlertStore } from '#client/stores/alert.ts'
import { withDeadline } from '#client/util/deadline.ts'
import { isConnectionLoss } from '#client/util/describeError.ts'
import { useErrorHandling } from '../base/errors.ts'

interface Options {
  /** What the work is about: once the user chooses another, the old failure is gone. */
  about?: WatchSource<unknown>[]
  /** By default only once the form that would show the failure is gone. */
  alertOnError?: boolean
  decayErrorAfterMS?: number | null
  deadlineInMS?: number | null
}

/** Runs what a form or a button sends. `submit` never fails: the user reads the failure in `submissionError`. */
export function useSubmission({
  about = [],
  alertOnError,
  decayErrorAfterMS = null,
  deadlineInMS = null,
}: Options = {}) {
  const submitting = ref(false)
  const form = getCurrentScope()
  const { error: submissionError, withErrorHandling } = useErrorHandling()

  async function submit(work: () => Promise<unknown>) {
    submitting.value = true
    await nextTick()
    await withErrorHandling(() => (deadlineInMS === null ? work() : withDeadline(work, deadlineInMS)))
    submitting.value = false
    // Not a watcher: the form may be gone by now, and the user still has to hear of it.
    if (submissionError.value && (alertOnError ?? form?.active === false))
      useAlertStore().addErrorAlert('Error', submissionError.value)
  }

  watch(about, () => {
    submissionError.value = null
  })
  if (decayErrorAfterMS !== null) {
    let timer: ReturnType<typeof setTimeout> | undefined
    watch(submissionError, error => {
      clearTimeout(timer)
      if (error !== null)
        timer = setTimeout(() => {
          submissionError.value = null
        }, decayErrorAfterMS)
    })
    onScopeDispose(() => clearTimeout(timer))
  }
  return { submit, submitting, submissionError }
}

/**
 * Runs what loads something, as `useSubmission` runs what is sent. Loading outlives a lost connection. Only when its user
 * signs out does it end with one, and nobody is told of that.
 */
export function useLoad(options?: Options) {
  const { submit, submitting: loading, submissionError: loadError } = useSubmission({ alertOnError: false, ...options })
  const load = (work: () => Promise<unknown>) =>
    submit(() =>
      work().catch(error => {
        if (!isConnectionLoss(error)) throw error
      }),
    )
  return { load, loading, loadError }
}
