import * as P from '#protocol'
import { UserFacingError } from './errors.ts'
import { separateWords } from './text.ts'

export const UNEXPECTED_ERROR = 'An unexpected error has occurred.'

/** Whether a call failed because the connection was lost, so that its outcome is unknown. */
export const isConnectionLoss = (error: unknown) => error === P.CONNECTION_CLOSED

/** Returns the message that the user sees for an error. */
export function describeError(error: unknown): string {
  if (error instanceof UserFacingError) return error.message
  if (isConnectionLoss(error)) return 'The connection was lost before the server responded.'
  if (!(error instanceof P.Error.Error)) return UNEXPECTED_ERROR
  return error.Match({
    Message: text => text.value,
    Call: ({ status, message, site }) => {
      const text = status ? separateWords(status.is) : (message?.value ?? '')
      return site ? `[Error Code ${site.value}]: ${text}` : text
    },
  })
}
