import {
  type ComputedRef,
  computed,
  type InjectionKey,
  inject,
  type MaybeRefOrGetter,
  provide,
  type Ref,
  ref,
  shallowRef,
  toValue,
} from 'vue'
import type * as P from '#protocol'
import { useModerationStore } from '#client/stores/moderation.ts'
import { LocatedError } from '#client/util/errors.ts'
import { isBlank, uncapitalize } from '#client/util/text.ts'
import { useSubmission } from '../forms/useSubmission.ts'
import { t } from '../i18n/i18n.ts'

export enum ReportingStep {
  Details = 0,
  Reason = 1,
  Submission = 2,
}
interface ReportingOptions {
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
  moderationStore: ReturnType<typeof useModerationStore>
  t: typeof t
  close(): void
  goBack(): void
  goToNext(): void
  setComment(comment: string): void
  setReason(reason: P.Moderation.Reason): void
  submitReport(): Promise<void>
}

type ReasonKind = P.Moderation.Reason['is']
/** All reasons in display order. */
export const REASONS: ReasonKind[] = [
  'Discrimination',
  'Harassment',
  'Impersonation',
  'Misinformation',
  'SelfHarm',
  'SensitiveOrDisturbingContent',
  'Spam',
  'UnauthorizedSales',
  'Other',
]
export function describeReason(kind: ReasonKind) {
  if (!REASONS.includes(kind)) throw new Error(`[${kind}] is not a handled reason kind.`)
  const key = uncapitalize(kind)
  return {
    label: t(`modules.reporting.reason.types.${key}`),
    explanation: t(`modules.reporting.reason.explanations.${key}`),
  }
}

/** Manages a report, from the selection of its reason to its result. */
export function useReporting(options: ReportingOptions): ReportingContext {
  const entity = computed(() => toValue(options.entity))
  const location = computed(() => toValue(options.location))
  const currentStep = ref(ReportingStep.Reason)
  const reason = shallowRef<P.Moderation.Reason | null>(null)
  const comment = ref('')
  const { submit, submitting, submissionError } = useSubmission()
  const moderationStore = useModerationStore()

  function goToNext() {
    if (currentStep.value === ReportingStep.Reason) currentStep.value = ReportingStep.Details
  }
  return {
    entity,
    location,
    currentStep,
    reason,
    comment,
    reasonText: computed(() => describeReason(reason.value!.is)),
    modalHeading: computed(
      () =>
        ({
          [ReportingStep.Details]: t('modules.reporting.details.heading'),
          [ReportingStep.Reason]: t('modules.reporting.reason.heading'),
          [ReportingStep.Submission]: 'Submit Report',
        })[currentStep.value],
    ),
    submittable: computed(() => reason.value !== null && (reason.value.is !== 'Other' || !isBlank(comment.value))),
    submitting,
    submissionError,
    moderationStore,
    t,
    close: options.onRequestClose,
    goBack() {
      if (currentStep.value === ReportingStep.Reason) return
      currentStep.value = ReportingStep.Reason
      reason.value = null
    },
    goToNext,
    setComment(text) {
      comment.value = text
    },
    setReason(chosen) {
      reason.value = chosen
      goToNext()
    },
    submitReport: () =>
      submit(async () => {
        if (!reason.value) return
        currentStep.value = ReportingStep.Submission
        const given = isBlank(comment.value) ? undefined : comment.value
        await moderationStore.report(entity.value, location.value, reason.value, given)
      }),
  }
}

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
