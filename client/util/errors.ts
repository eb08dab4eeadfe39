import { formatLogTimestamp } from './dates.ts'

/** A failure with the place where it arose, for the log. */
export class LocatedError extends Error {
  constructor(location: string, message: string, cause?: unknown) {
    super(`${formatLogTimestamp()} | [${location}]: ${message}`, { cause })
  }
}

/** A failure whose message the user reads as it stands. */
export class UserFacingError extends Error {
  constructor(message: string, cause?: unknown) {
    super(message, { cause })
  }
  static fromLocation(location: string, message: string, causeMessage = message) {
    return new UserFacingError(message, new LocatedError(location, causeMessage))
  }
}

/** The catch of promises that nobody awaits. */
export const logError = (error: unknown) => console.error(error)
export const logWarning = (error: unknown) => console.warn(error)
