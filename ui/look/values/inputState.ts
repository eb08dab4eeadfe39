import { InputKind } from './kinds.ts'

interface Common {
  isFocused: boolean
  disabled?: boolean
}
/** What the page's own text field reports of its selection. */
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
  /** What is being typed, on its way to a number. */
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
  /** The places of these two options, where another one that reads alike comes before. */
  targetedPlace?: number
  chosenPlace?: number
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

/** The options without their groups. */
export const optionsOf = ({ options }: Pick<SelectInputState, 'options'>) =>
  options.flatMap(option => (typeof option === 'string' ? option : option.options))

/** An option is known by its text, and by its place only where another one that reads alike comes before. */
export function optionAt(options: string[], place: number): [text: string, place?: number] {
  const text = options[place]!
  return options.indexOf(text) === place ? [text] : [text, place]
}
/** Below 0 for none. */
export const placeOf = (options: (string | null)[], text: string | null, place = -1) =>
  options[place] === text ? place : options.indexOf(text)

/** The form input that a box carries. It belongs to the scene, not to the look. */
export type InputState = NumberInputState | SelectInputState | TextAreaInputState | TextInputState | ToggleInputState

/** A new state keeps what the old one said of a placeholder and of being read only. */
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
