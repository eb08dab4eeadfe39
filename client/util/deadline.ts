import { LocatedError } from './errors.ts'

/** Returns the result of the work, or rejects after `ms` milliseconds. The work itself isn't canceled. */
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
