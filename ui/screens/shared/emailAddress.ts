import isEmail from 'validator/es/lib/isEmail.js'

export const isEmailAddress = (text: string) => isEmail(text)

/** Returns the error message for a typed email address, or null if it's valid. */
export function describeEmailError(email: string) {
  if (!email.trim()) return 'An email address is required.'
  return isEmailAddress(email) ? null : 'Your email does not appear to be a valid email address.'
}
