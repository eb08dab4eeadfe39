import type { Component } from 'vue'

/** A menu as plain data; it is shown as a context menu, a drop-down menu or a drawer. */
export interface MenuConfig {
  label?: string
  options: MenuEntry[]
}
/** Which of the three presentations an entry belongs to. */
export type MenuKind = 'context' | 'drop-down' | 'drawer'
export type MenuEntry = MenuSection | MenuOption
export interface MenuSection {
  label?: string
  options: MenuEntry[]
}
export interface MenuOption {
  label: string
  icon?: string
  variant?: 'danger'
  /** Keeps a sub-menu beside its option closed. An option that has something to do does it all the same. */
  disabled?: boolean
  onSelect?(event: Event): void
  subOptions?: MenuEntry[]
  /** Shown beside an option of a drop-down menu while the pointer rests on it. */
  preview?: { component: Component; componentProps?: Record<string, unknown> }
}

/** Whether an option is there only to be seen. */
export const isIdle = ({ disabled, onSelect, subOptions }: MenuOption) => disabled && !onSelect && !subOptions

export const isSection = (entry: MenuEntry): entry is MenuSection => 'options' in entry
