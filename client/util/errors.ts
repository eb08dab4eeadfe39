import { formatLogTimestamp } from './dates.ts'

/** An error with its location in the code, for the log. */
export class LocatedError extends Error {
  constructor(location: string, message: string, cause?: unknown) {
    super(`${formatLogTimestamp()} | [${location}]: ${message}`, { cause })
  }
}

/** An error whose message is shown to the user unchanged. */
export class UserFacingError extends Error {
  constructor(message: string, cause?: unknown) {
    super(message, { cause })
  }
  static fromLocation(location: string, message: string, causeMessage = message) {
    return new UserFacingError(message, new LocatedError(location, causeMessage))
  }
}

/** Error handler for promises that aren't awaited. */
export const logError = (error: unknown) => console.error(error)
export const logWarning = (error: unknown) => console.warn(error)
