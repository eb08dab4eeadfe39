import type { Component } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import type * as P from '#protocol'
import type { MinimumAge, PlayerCountInfo } from '#client/model/values/experience.ts'
import type { EntityVisibility } from '#client/model/values/visibility.ts'
import type { TextKeyIn } from '#ui/kit/i18n/i18n.ts'

interface StatisticValues {
  text: string
  price: number
  ageRange: MinimumAge
  playerCount: PlayerCountInfo
  visibility: EntityVisibility
}
interface StatisticOptions {
  label?: string
  valueModifier?: 'danger' | 'warning' | 'success'
  editable?: boolean
  placeholder?: string
  onEdit?(value: unknown): void
}
type ValueStatistic = {
  [Type in keyof StatisticValues]: { type: Type; value: StatisticValues[Type] }
}[keyof StatisticValues]
/** Labeled value beside the page's content. */
export type Statistic = StatisticOptions &
  (ValueStatistic | { type: 'component'; component: Component; componentProps?: Record<string, unknown> })

export interface ProfileAction {
  title: string
  icon: string
  disabled?: boolean
  onClick(): void
}

/** Permissions and actions of the viewer for a profile. Each access returns the current value. */
export interface ProfileHandler {
  /** The term for the kind of profile: `terms.KEY.single`. */
  readonly termKey: TextKeyIn<'terms', '.single'>
  readonly auditRoute: RouteLocationRaw | null
  readonly canAudit: boolean
  readonly canBlock: boolean
  readonly canEdit: boolean
  readonly canEditName: boolean
  readonly canMessage: boolean
  readonly canReport: boolean
  readonly canView: boolean
  readonly description: string
  readonly hasStatusMessage: boolean
  readonly isBlocked: boolean
  readonly shareWith: { title: string; description: string }
  readonly statistics: Statistic[]
  /** Component on the left side of the ribbon. */
  readonly callToAction?: { component: Component; props?: Record<string, unknown> }
  readonly additionalProfileActions?: ProfileAction[]
  block(): Promise<void>
  changeAccentColor(color: P.Rgb.Color): Promise<unknown>
  changeCoverPhoto(image: File): Promise<unknown>
  changeDescription?(text: string): Promise<unknown>
  changeName(name: string): Promise<unknown>
  changeProfilePhoto(image: File): Promise<unknown>
  changeStatusMessage(text: string): Promise<unknown>
  report(): void
}
