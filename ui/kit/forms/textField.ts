import type { FieldLook } from './fieldLook.ts'

/** What can be said about any field in which text is written. */
export interface TextFieldProps extends FieldLook {
  modelValue?: string
  disabled?: boolean
  readonly?: boolean
  required?: boolean
  /** When the text is handed over: as it is on every input, or when it is done. */
  updateOn?: 'change' | 'input'
  /**
   * The text was handed over and could not be saved: it is handed over again when the field is left or confirmed.
   * Only fields that save themselves say so; without it, what was typed is lost with the page.
   */
  unsaved?: boolean
  /** Nobody misses the text when it goes with the page, as that of a sign-in. */
  transient?: boolean
  validate?: (text: string) => boolean
  placeholder?: string
  maxLength?: number
  minLength?: number
  pattern?: string
  spellcheck?: boolean
}
