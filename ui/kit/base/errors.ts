import { ref } from 'vue'
import * as P from '#protocol'
import { describeError, UNEXPECTED_ERROR } from '#client/util/describeError.ts'

export { describeError }

export const isServerError = (value: unknown): value is P.Error.Error => value instanceof P.Error.Error
export const describeServerError = (error: unknown) => (isServerError(error) ? describeError(error) : '')
export const describeServerFailure = (error: unknown) =>
  isServerError(error) ? describeError(error) : UNEXPECTED_ERROR

/** Provides a function that runs async work and stores its error message in `error`. It never rejects. */
export function useErrorHandling() {
  const error = ref<string | null>(null)
  async function withErrorHandling(work: () => Promise<unknown>) {
    error.value = null
    try {
      await work()
    } catch (failure) {
      console.error(failure)
      error.value = describeError(failure)
    }
  }
  return { error, withErrorHandling }
}
