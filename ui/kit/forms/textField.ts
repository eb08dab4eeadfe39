import type { FieldLook } from './fieldLook.ts'

export interface TextFieldProps extends FieldLook {
  modelValue?: string
  disabled?: boolean
  readonly?: boolean
  required?: boolean
  /** Whether the text is emitted unchanged on each input, or cleaned up on `change`. */
  updateOn?: 'change' | 'input'
  /**
   * Whether the emitted text could not be saved. It is then emitted again on blur or Enter. Only fields that save by
   * themselves set this. If it is undefined, an edited text counts as unsaved.
   */
  unsaved?: boolean
  /** Whether the text never counts as unsaved, as in a sign-in form. */
  transient?: boolean
  validate?: (text: string) => boolean
  placeholder?: string
  maxLength?: number
  minLength?: number
  pattern?: string
  spellcheck?: boolean
}
