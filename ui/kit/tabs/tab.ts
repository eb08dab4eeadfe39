import type { Component } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import type { AnyProfile } from '../profile/anyProfile.ts'

export interface Tab {
  type: 'icon' | 'profile' | 'standard' | 'conditional'
  name: string
  route: Exclude<RouteLocationRaw, string>
  icon?: string
  profile?: AnyProfile
  /** Shown unless it is undefined, even if it is 0. */
  badge?: number | string
  /** Whether the tab comes first and is emphasized. */
  prominent?: boolean
  disabled?: boolean
  /** If false, a `TabContainer` without a tab bar hides the tab. */
  show?: boolean
  /** Names of other routes on which the tab is active. */
  additionalRouteNames?: string[]
  /** Whether a conditional tab is shown. */
  condition?(): boolean
  /** Adds a hidden conditional tab. Without it, the menu for adding tabs omits the tab. */
  onAdd?(): void
}
export interface TabControl {
  type: 'button' | 'component'
  title: string
  icon?: string
  onClick?(event: MouseEvent): void
  component?: Component
  componentProps?: Record<string, unknown>
}
export interface TabBarConfig {
  tabs: Tab[]
  controls?: TabControl[]
}
/** Side panel of a page. */
export interface Slideout {
  icon: string
  title: string
  badge?: number | string
  actions?: unknown[]
  /** Whether the panel is open in a narrow window. In a wide one, the user's preference applies. */
  open?: boolean
}
