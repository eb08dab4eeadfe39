import isEmail from 'validator/es/lib/isEmail.js'

export const isEmailAddress = (text: string) => isEmail(text)

/** What is wrong with an address that somebody has typed. */
export function describeEmailError(email: string) {
  if (!email.trim()) return 'An email address is required.'
  return isEmailAddress(email) ? null : 'Your email does not appear to be a valid email address.'
}
