import * as P from '#protocol'
import { type AccountProfile, PresenceStatus } from '#client/model/account/profile.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { formatNumericDateTime } from '#client/util/dates.ts'
import { t } from '#ui/kit/i18n/i18n.ts'
import { EditableProfileHandler } from './editableProfileHandler.ts'
import { blockEntity, reportEntity } from './moderation.ts'
import type { ProfileHandler, Statistic } from './profileHandler.ts'

const now = () => t('modules.profile.prompts.onlineNow')
const STATUS: Record<PresenceStatus, { text(lastSeen: Date): string; modifier?: Statistic['valueModifier'] }> = {
  [PresenceStatus.Online]: { text: now, modifier: 'success' },
  [PresenceStatus.Busy]: { text: () => `${now()} (Busy)`, modifier: 'warning' },
  [PresenceStatus.Offline]: { text: formatNumericDateTime },
}

export class AccountProfileHandler extends EditableProfileHandler<P.Account.ProfileChange> implements ProfileHandler {
  readonly termKey = 'profile'
  readonly profile: AccountProfile
  constructor(profile: AccountProfile) {
    super(profile, P.Account.ProfileChange)
    this.profile = profile
  }
  get isMe() {
    return useAccountStore().activeProfile?.id === this.profile.id
  }
  get canBlock() {
    return !this.isMe
  }
  get canEdit() {
    return this.isMe
  }
  get canMessage() {
    return !this.isMe
  }
  get canReport() {
    return !this.isMe
  }
  get isBlocked() {
    return !this.isMe && (useAccountStore().activeAccount?.blocked.hasBlockedAccount(this.profile.id) ?? false)
  }
  get shareWith() {
    const { name } = this.profile
    return { title: `${name} | Mirevo`, description: `Check out ${name}'s profile on Mirevo` }
  }
  get lastSeen() {
    const { lastSeen, status } = this.profile
    return lastSeen ? STATUS[status].text(lastSeen) : ''
  }
  get statistics(): Statistic[] {
    const valueModifier = STATUS[this.profile.status].modifier
    return [{ type: 'text', label: t('modules.profile.prompts.lastOnline'), value: this.lastSeen, valueModifier }]
  }

  change(change: P.Account.ProfileChange) {
    return useAccountStore().updateProfile(change, this.profile.id)
  }
  changeCoverPhoto(image: File) {
    return useAccountStore().updateCover(this.profile.id, image)
  }
  changeProfilePhoto(image: File) {
    return useAccountStore().updateProfilePicture(this.profile.id, image)
  }
  async block() {
    const { name: user, torvelId } = this.profile
    blockEntity(P.Moderation.Entity.AccountId(torvelId), user, t('modules.profile.prompts.blockUser', { user }))
  }
  report() {
    const { torvelId } = this.profile
    reportEntity(P.Moderation.Entity.AccountId(torvelId), P.Moderation.Location.AccountId(torvelId))
  }
}
