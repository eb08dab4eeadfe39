import type { Component } from 'vue'

/** Content of a menu, which is shown as a context menu, a drop-down menu or a drawer. */
export interface MenuConfig {
  label?: string
  options: MenuEntry[]
}
/** How a menu is presented. */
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
  /** Disables a floating sub-menu, or an option without an action. Options with `onSelect` stay enabled. */
  disabled?: boolean
  onSelect?(event: Event): void
  subOptions?: MenuEntry[]
  /** Shown next to an option of a drop-down menu while it is hovered. */
  preview?: { component: Component; componentProps?: Record<string, unknown> }
}

/** Whether an option is shown as disabled. With an action or a sub-menu, it stays enabled. */
export const isDisabled = ({ disabled, onSelect, subOptions }: MenuOption) => disabled && !onSelect && !subOptions

export const isSection = (entry: MenuEntry): entry is MenuSection => 'options' in entry
