import { LocatedError } from './errors.ts'

/** The outcome of the work, or a failure when it takes too long. The work itself goes on. */
export function withDeadline<T>(
  work: () => T | Promise<T>,
  ms = 3000,
  { errorLocation = 'withDeadline', errorMessage = 'Deadline has elapsed.' } = {},
): Promise<T> {
  return new Promise((fulfil, fail) => {
    const timer = setTimeout(() => fail(new LocatedError(errorLocation, errorMessage)), ms)
    const attempt = async () => work()
    attempt()
      .then(fulfil, fail)
      .finally(() => clearTimeout(timer))
  })
}
