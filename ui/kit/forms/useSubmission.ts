import { getCurrentScope, nextTick, onScopeDispose, ref, watch, type WatchSource } from 'vue'
import { useAlertStore } from '#client/stores/alert.ts'
import { withDeadline } from '#client/util/deadline.ts'
import { isConnectionLoss } from '#client/util/describeError.ts'
import { useErrorHandling } from '../base/errors.ts'

interface Options {
  /** Sources that clear the error when they change, such as the user's selection. */
  about?: WatchSource<unknown>[]
  /** Whether errors are shown as alerts. By default only after the form was unmounted. */
  alertOnError?: boolean
  decayErrorAfterMS?: number | null
  deadlineInMS?: number | null
}

/** Runs the request of a form or button. `submit` never rejects, but puts the error into `submissionError`. */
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
    // Not in a watcher, since the user must also see the error after the form was unmounted.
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
 * Like `useSubmission`, but for loading data. Loading continues after a lost connection. It fails with a connection
 * error only when the user signs out, and such errors are ignored.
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
