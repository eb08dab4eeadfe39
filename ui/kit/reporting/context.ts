import { type ComputedRef, type InjectionKey, inject, type MaybeRefOrGetter, provide, type Ref } from 'vue'
import type * as P from '#protocol'
import { LocatedError } from '#client/util/errors.ts'
import { unbuilt } from '../../unbuilt.ts'

export enum ReportingStep {
  Details = 0,
  Reason = 1,
  Submission = 2,
}
export interface ReportingOptions {
  entity: MaybeRefOrGetter<P.Moderation.Entity>
  location: MaybeRefOrGetter<P.Moderation.Location>
  onRequestClose(): void
}
export interface ReportingContext {
  entity: ComputedRef<P.Moderation.Entity>
  location: ComputedRef<P.Moderation.Location>
  currentStep: Ref<ReportingStep>
  reason: Ref<P.Moderation.Reason | null>
  comment: Ref<string>
  reasonText: ComputedRef<{ label: string; explanation: string }>
  modalHeading: ComputedRef<string>
  submittable: ComputedRef<boolean>
  submitting: Ref<boolean>
  submissionError: Ref<string | null>
  close(): void
  goBack(): void
  goToNext(): void
  setComment(comment: string): void
  setReason(reason: P.Moderation.Reason): void
  submitReport(): Promise<void>
}

/** One report, from its reason to its result. */
export const useReporting: (options: ReportingOptions) => ReportingContext = unbuilt

export const REPORTING_CONTEXT_KEY: InjectionKey<ReportingContext> = Symbol('REPORTING_CONTEXT_KEY')
export function provideReportingContext(options: ReportingOptions) {
  const context = useReporting(options)
  provide(REPORTING_CONTEXT_KEY, context)
  return context
}
export function injectReportingContext() {
  const context = inject(REPORTING_CONTEXT_KEY, null)
  if (!context) throw new LocatedError('ReportingContext', 'No reporting context provided.')
  return context
}
