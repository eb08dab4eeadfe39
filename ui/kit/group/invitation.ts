import { useAccountStore } from '#client/stores/account.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { useAppLayoutStore } from '../base/appLayout.ts'
import { fetchScreenDialog } from '../overlay/screenDialogs.ts'
import { isInvitedMember } from './useGroup.ts'

const overlayIdentifier = (groupId: number) => `invitation:${groupId}`

/** Shows the invitation to a group, if the user has one. Repeated calls show it only once. */
export async function showInvitation(groupId: number, isStillWanted = () => true) {
  const groups = useGroupStore()
  function findInvitation() {
    const [group, groupProfile] = [groups.getGroup(groupId), groups.getGroupProfile(groupId)]
    const isInvited = group && isInvitedMember(group, useAccountStore().activeAccountId)
    return isInvited && groupProfile ? { group, groupProfile } : null
  }
  if (!findInvitation()) return
  const prompt = await fetchScreenDialog('groupInvitation')
  const invitation = findInvitation()
  if (invitation && isStillWanted()) useAppLayoutStore().setOverlay(prompt, invitation, overlayIdentifier(groupId))
}
export const hideInvitation = (groupId: number) => useAppLayoutStore().clearOverlay(overlayIdentifier(groupId))
