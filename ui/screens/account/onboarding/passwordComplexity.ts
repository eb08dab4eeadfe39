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
