import type { Component } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import type { AnyProfile } from '../profile/anyProfile.ts'

export interface Tab {
  type: 'icon' | 'profile' | 'standard' | 'conditional'
  name: string
  route: Exclude<RouteLocationRaw, string>
  icon?: string
  profile?: AnyProfile
  /** Zero is shown; only an absent badge is not. */
  badge?: number | string
  /** Comes first, raised above the strip. */
  prominent?: boolean
  disabled?: boolean
  /** False leaves the tab out of a page's simple strip. */
  show?: boolean
  /** Routes on which the tab is the current one as well. */
  additionalRouteNames?: string[]
  /** A conditional tab is there while this says so. */
  condition?(): boolean
  /** Offers a hidden conditional tab in the menu that adds tabs. */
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
/** The panel beside a page. */
export interface Slideout {
  icon: string
  title: string
  badge?: number | string
  actions?: unknown[]
  /** Whether it is open in the narrow layout. In the wide one, the user's preference says so. */
  open?: boolean
}
