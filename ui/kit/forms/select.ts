export interface SelectMenuOptionData<T = any> {
  label: string
  value: T
  icon?: string
  disabled?: boolean
  /** Custom data for the icon slot. */
  additional?: any
}
export interface SelectMenuSectionData<T = any> {
  label?: string
  options: SelectMenuOptionData<T>[]
}
export interface SelectMenuConfig<T = any> {
  options: (SelectMenuOptionData<T> | SelectMenuSectionData<T>)[]
}

export const isSection = (entry: SelectMenuOptionData | SelectMenuSectionData): entry is SelectMenuSectionData =>
  'options' in entry
