import { watch } from 'vue'
import { useRoute } from 'vue-router'
import { routeParamNumber } from '#client/navigation/params.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { hasUnsavedText } from '../forms/unsavedTexts.ts'
import { t } from '../i18n/i18n.ts'

/** Notifies the user that they are no longer in a group, even if they have left it themselves on another device. */
export function showMembershipEnded(id: number) {
  const name = useGroupStore().getGroupProfile(id)?.name.trim() || t('terms.group.single')
  useAlertStore().addNotificationAlert(name, 'You are no longer a member of this group.')
}

/**
 * Closes a dialog about a group when the user is no longer in it, since its content is outdated and can't be changed
 * any more. With unsaved text, the dialog stays open, so that the user can copy the text.
 */
export function useCloseOnMembershipEnd(id: () => number | null, close: () => void) {
  const [accounts, groups, route] = [useAccountStore(), useGroupStore(), useRoute()]
  watch(
    () => id() !== null && groups.getGroup(id()!) !== null,
    isMember => {
      if (isMember) return
      if (!accounts.activeAccount || !hasUnsavedText()) close()
      // The group's own pages show this notification themselves.
      if (accounts.activeAccount && routeParamNumber(route, 'group') !== id()) showMembershipEnded(id()!)
    },
  )
}
