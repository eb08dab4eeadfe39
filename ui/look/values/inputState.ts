import { InputKind } from './kinds.ts'

interface Common {
  isFocused: boolean
  disabled?: boolean
}
/** Selection as reported by the native text field. */
interface Selection {
  selectionStart: number | null
  selectionEnd: number | null
  selectionDirection: 'forward' | 'backward' | 'none' | null
}
interface Field extends Common, Selection {
  placeholder: string
  readonly: boolean
}
export interface NumberInputState extends Field {
  kind: InputKind.Number
  value: number
  /** Text being typed, which may not be a valid number yet. */
  typed?: string
  min?: number
  max?: number
  step?: number
}
export interface SelectOptionGroup {
  label: string
  options: string[]
}
export interface SelectInputState extends Common {
  kind: InputKind.Select
  open: boolean
  options: (string | SelectOptionGroup)[]
  placeholder: string
  targetedOption: string | null
  value: string
  /** Tells options with the same text apart. Not set for the first of them. */
  targetedIndex?: number
  chosenIndex?: number
}
export interface TextAreaInputState extends Field {
  kind: InputKind.TextArea
  rows: number
  text: string
}
export interface TextInputState extends Field {
  kind: InputKind.TextInput
  text: string
}
export interface ToggleInputState extends Common {
  kind: InputKind.Toggle
  value: boolean
}

/** Returns all options as a flat list, without their groups. */
export const optionsOf = ({ options }: Pick<SelectInputState, 'options'>) =>
  options.flatMap(option => (typeof option === 'string' ? option : option.options))

/** Returns the text of an option, followed by its index only if an earlier option has the same text. */
export function optionKeyAt(options: string[], index: number): [text: string, index?: number] {
  const text = options[index]!
  return options.indexOf(text) === index ? [text] : [text, index]
}
/** Returns the index of the option with this text, or -1. `index` distinguishes options with the same text. */
export const findOptionIndex = (options: (string | null)[], text: string | null, index = -1) =>
  options[index] === text ? index : options.indexOf(text)

/** State of a box's form input. It is kept in the scene and isn't part of the look. */
export type InputState = NumberInputState | SelectInputState | TextAreaInputState | TextInputState | ToggleInputState

/** Creates the initial state of an input, with the placeholder and `readonly` of the previous one. */
export function createInputState(kind: InputKind, previous: InputState | null = null): InputState {
  const common = { isFocused: false }
  const placeholder = previous && 'placeholder' in previous ? previous.placeholder : ''
  const readonly = previous && 'readonly' in previous ? previous.readonly : false
  const field = { ...common, placeholder, readonly, selectionStart: null, selectionEnd: null, selectionDirection: null }
  switch (kind) {
    case InputKind.Number:
      return { kind, ...field, value: 0 }
    case InputKind.Select:
      return { kind, ...common, open: false, options: [], placeholder, targetedOption: null, value: '' }
    case InputKind.TextArea:
      return { kind, ...field, rows: 3, text: '' }
    case InputKind.TextInput:
      return { kind, ...field, text: '' }
    case InputKind.Toggle:
      return { kind, ...common, value: false }
  }
}
