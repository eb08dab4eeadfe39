export enum PasswordComplexity {
  Empty = 0,
  Length = 1,
  Numerical = 2,
  Ok = 3,
  SpecialCharacter = 4,
}
export const MINIMUM_PASSWORD_LENGTH = 8
export const PASSWORD_SPECIAL_CHARACTERS = '#<>/.,[]-+={}^()$!%*?&@'

/** Returns the first rule that a password breaks, or `Ok`. */
export function checkPasswordComplexity(password: string) {
  if (!password) return PasswordComplexity.Empty
  if (password.length < MINIMUM_PASSWORD_LENGTH) return PasswordComplexity.Length
  if (!/[0-9]/.test(password)) return PasswordComplexity.Numerical
  return [...PASSWORD_SPECIAL_CHARACTERS].some(character => password.includes(character))
    ? PasswordComplexity.Ok
    : PasswordComplexity.SpecialCharacter
}

const PASSWORD_ERRORS = {
  [PasswordComplexity.Empty]: 'A password is required.',
  [PasswordComplexity.Length]: 'Your password is not long enough.',
  [PasswordComplexity.Numerical]: 'Your password must contain a number.',
  [PasswordComplexity.SpecialCharacter]: 'Your password must contain a special character.',
  [PasswordComplexity.Ok]: null,
}

/** Returns the error message for a new password, or null if it's valid. */
export const describePasswordError = (password: string) => PASSWORD_ERRORS[checkPasswordComplexity(password)]
