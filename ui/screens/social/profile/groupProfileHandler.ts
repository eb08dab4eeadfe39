import { useDebounceFn } from '@vueuse/core'
import * as P from '#protocol'
import type { GroupProfile } from '#client/model/group/profile.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { formatNumericDateTime } from '#client/util/dates.ts'
import { t } from '#ui/kit/index.ts'
import { blockEntity, reportEntity } from './moderation.ts'
import type { ProfileHandler, Statistic } from './profileHandler.ts'

const { ProfileChange } = P.Group
const text = (label: string, value: string): Statistic => ({ type: 'text', label, value })

export class GroupProfileHandler implements ProfileHandler {
  readonly termKey = 'group'
  readonly auditRoute = null
  readonly canAudit = false
  readonly canBlock = false
  readonly canMessage = false
  readonly canReport = true
  readonly canView = true
  readonly hasStatusMessage = true
  readonly groupProfile: GroupProfile
  constructor(groupProfile: GroupProfile) {
    this.groupProfile = groupProfile
  }
  get group() {
    return useGroupStore().getGroup(this.groupProfile.id)
  }
  get canEdit() {
    const { activeProfile } = useAccountStore()
    return Boolean(activeProfile && this.group?.members.canEditProfile(activeProfile.id))
  }
  get canEditName() {
    return this.canEdit
  }
  get description() {
    return this.groupProfile.description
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
  debouncedChangeAccentColor = useDebounceFn((change: P.Group.ProfileChange) => this.change(change))
  /** The page takes the colour at once; only the last of many is sent. */
  changeAccentColor(color: P.Rgb.Color) {
    const change = ProfileChange.CoverColor(color)
    this.groupProfile.applyChange(change)
    return this.debouncedChangeAccentColor(change)
  }
  changeCoverPhoto(image: File) {
    return useGroupStore().updateCover(this.groupProfile.id, image)
  }
  changeProfilePhoto(image: File) {
    return useGroupStore().updateProfilePicture(this.groupProfile.id, image)
  }
  changeDescription(text: string) {
    return this.change(ProfileChange.Description(new P.Common.Description(text)))
  }
  changeName(name: string) {
    return this.change(ProfileChange.Name(new P.Common.Name(name)))
  }
  changeStatusMessage(text: string) {
    return this.change(ProfileChange.StatusMessage(new P.Common.StatusMessage(text)))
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
