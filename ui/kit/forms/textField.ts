import type { FieldLook } from './fieldLook.ts'

/** What can be said about any field in which text is written. */
export interface TextFieldProps extends FieldLook {
  modelValue?: string
  disabled?: boolean
  readonly?: boolean
  required?: boolean
  /** When the text is handed over: as it is on every input, or when it is done. */
  updateOn?: 'change' | 'input'
  validate?: (text: string) => boolean
  placeholder?: string
  maxLength?: number
  minLength?: number
  pattern?: string
  spellcheck?: boolean
}
