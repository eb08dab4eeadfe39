import { createPinia, setActivePinia } from 'pinia'
import { effectScope, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertStore } from '#client/stores/alert.ts'
import { UserFacingError } from '#client/util/errors.ts'
import { useSubmission } from './useSubmission.ts'

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  setActivePinia(createPinia())
})
afterEach(() => {
  vi.useRealTimers()
})
const fail = (text: string) => async () => {
  throw new UserFacingError(text)
}

test('restarts the delay before an error is cleared with each new error', async () => {
  const { submit, submissionError, submitting } = effectScope().run(() => useSubmission({ decayErrorAfterMS: 5000 }))!
  await submit(fail('first'))
  await vi.advanceTimersByTimeAsync(4000)
  await submit(fail('second'))
  await vi.advanceTimersByTimeAsync(4900)
  expect([submissionError.value, submitting.value]).toEqual(['second', false])
  await vi.advanceTimersByTimeAsync(200)
  expect(submissionError.value).toBeNull()
})

test('clears the error when the user selects something else', async () => {
  const chosen = ref('Ada')
  const { submit, submissionError } = effectScope().run(() => useSubmission({ about: [chosen] }))!
  await submit(fail('Not Ada.'))
  expect(submissionError.value).toBe('Not Ada.')
  chosen.value = 'Bob'
  await nextTick()
  expect(submissionError.value).toBeNull()
})

test('reports an error after the deadline', async () => {
  const { submit, submissionError } = useSubmission({ deadlineInMS: 1000 })
  const done = submit(() => new Promise(resolve => setTimeout(resolve, 3000)))
  await vi.advanceTimersByTimeAsync(1100)
  await done
  expect(submissionError.value).toBe('An unexpected error has occurred.')
})

test('shows an alert for an error after the form was unmounted', async () => {
  const scope = effectScope()
  const { submit } = scope.run(() => useSubmission({ alertOnError: true }))!
  const done = submit(fail('No.'))
  scope.stop()
  await done
  expect(useAlertStore().alerts).toMatchObject([{ title: 'Error', body: 'No.' }])
})
