import * as P from '#protocol'
import type { GroupProfile } from '#client/model/group/profile.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { formatNumericDateTime } from '#client/util/dates.ts'
import { t } from '#ui/kit/i18n/i18n.ts'
import { EditableProfileHandler } from './editableProfileHandler.ts'
import { blockEntity, reportEntity } from './moderation.ts'
import type { ProfileHandler, Statistic } from './profileHandler.ts'

const text = (label: string, value: string): Statistic => ({ type: 'text', label, value })

export class GroupProfileHandler extends EditableProfileHandler<P.Group.ProfileChange> implements ProfileHandler {
  readonly termKey = 'group'
  readonly canBlock = false
  readonly canMessage = false
  readonly canReport = true
  readonly groupProfile: GroupProfile
  constructor(groupProfile: GroupProfile) {
    super(groupProfile, P.Group.ProfileChange)
    this.groupProfile = groupProfile
  }
  get group() {
    return useGroupStore().getGroup(this.groupProfile.id)
  }
  get canEdit() {
    const { activeProfile } = useAccountStore()
    return Boolean(activeProfile && this.group?.members.canEditProfile(activeProfile.id))
  }
  get isBlocked() {
    return useAccountStore().activeAccount?.blocked.hasBlockedGroup(this.groupProfile.id) ?? false
  }
  get shareWith() {
    return { title: `${this.groupProfile.name} | Mirevo`, description: 'Check out this group on Mirevo' }
  }
  get statistics() {
    const { group, groupProfile } = this
    return [
      ...(group?.created ? [text('Created', formatNumericDateTime(group.created))] : []),
      ...(group ? [text('Members', String(group.members.members.size))] : []),
      text('Visibility', groupProfile.visibility.isPublic ? 'Public' : 'Private'),
    ]
  }

  change(change: P.Group.ProfileChange) {
    return useGroupStore().updateGroup(this.groupProfile.id, P.Group.GroupChange.Profile(change))
  }
  changeCoverPhoto(image: File) {
    return useGroupStore().updateCover(this.groupProfile.id, image)
  }
  changeProfilePhoto(image: File) {
    return useGroupStore().updateProfilePicture(this.groupProfile.id, image)
  }
  async block() {
    const { name: group, torvelId } = this.groupProfile
    blockEntity(P.Moderation.Entity.GroupId(torvelId), group, t('modules.profile.prompts.blockGroup', { group }))
  }
  report() {
    const { torvelId } = this.groupProfile
    reportEntity(P.Moderation.Entity.GroupId(torvelId), P.Moderation.Location.GroupId(torvelId))
  }
}
