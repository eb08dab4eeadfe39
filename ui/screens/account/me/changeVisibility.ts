import { useAccountStore } from '#client/stores/account.ts'
import { LocatedError } from '#client/util/errors.ts'
import * as P from '#protocol'

/**
 * Number of changes without a response. Until then, the stored value is outdated, so choosing it again must also be
 * sent, even after the user has left the page and returned.
 */
let pendingChanges = 0

/** Changes the visibility of the active profile. */
export async function changeVisibility(chosen: P.Common.Visibility) {
  const { activeProfile, updateProfile } = useAccountStore()
  if (!activeProfile) throw new LocatedError('ProfileSettings/changeVisibility', 'No active profile.')
  if (!pendingChanges && chosen.is === activeProfile.visibility.torvelVisibility.is) return
  pendingChanges++
  await updateProfile(P.Account.ProfileChange.Visibility(chosen)).finally(() => pendingChanges--)
}
