export enum PasswordComplexity {
  Empty = 0,
  Length = 1,
  Numerical = 2,
  Ok = 3,
  SpecialCharacter = 4,
}
export const MINIMUM_PASSWORD_LENGTH = 8
export const PASSWORD_SPECIAL_CHARACTERS = '#<>/.,[]-+={}^()$!%*?&@'

/** The first rule that a password breaks. */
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

/** What is wrong with a new password. */
export const describePasswordError = (password: string) => PASSWORD_ERRORS[checkPasswordComplexity(password)]
