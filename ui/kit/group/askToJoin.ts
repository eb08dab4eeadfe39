import { useAccountStore } from '#client/stores/account.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { useAppLayoutStore } from '../base/appLayout.ts'
import { fetchScreenDialog } from '../overlay/screenDialogs.ts'
import { isInvitedMember } from './useGroup.ts'

const promptOf = (groupId: number) => `invitation:${groupId}`

/** Shows the invitation to a group, if the user has one. Repeated calls show it only once. */
export async function askToJoin(groupId: number, isWanted = () => true) {
  const groups = useGroupStore()
  function findInvitation() {
    const [group, groupProfile] = [groups.getGroup(groupId), groups.getGroupProfile(groupId)]
    const isInvited = group && isInvitedMember(group, useAccountStore().activeAccountId)
    return isInvited && groupProfile ? { group, groupProfile } : null
  }
  if (!findInvitation()) return
  const prompt = await fetchScreenDialog('groupInvitation')
  const invitation = findInvitation()
  if (invitation && isWanted()) useAppLayoutStore().setOverlay(prompt, invitation, promptOf(groupId))
}
export const stopAskingToJoin = (groupId: number) => useAppLayoutStore().clearOverlay(promptOf(groupId))
