import type * as P from '#protocol'
import { useAlertStore } from '#client/stores/alert.ts'
import { useModerationStore } from '#client/stores/moderation.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { t } from '#ui/kit/i18n/i18n.ts'
import ReportingController from '#ui/kit/reporting/ReportingController.vue'
import { confirmAction } from '../../shared/confirmAction.ts'

/** Blocks an account or a group after the user has confirmed the question. */
export function blockEntity(entity: P.Moderation.Entity, name: string, question: string) {
  confirmAction({
    title: t('actions.block.item', { item: name }),
    prompt: question,
    label: t('actions.block.simple'),
    async run() {
      await useModerationStore().block(entity)
      useAlertStore().addNotificationAlert(name, t('modules.profile.terms.blocked'))
    },
  })
}

/** Opens the form for reporting an entity at its location. */
export function reportEntity(entity: P.Moderation.Entity, location: P.Moderation.Location) {
  useAppLayoutStore().setOverlay(ReportingController, { entity, location })
}
