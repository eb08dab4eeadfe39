import * as P from '#protocol'
import { defaultPictures } from '../../images.ts'
import { isInstanceOf } from '../../util/classes.ts'
import { dateOf } from '../../util/dates.ts'
import {
  applyChangeHandler,
  attachment,
  type ChangeHandlers,
  ignore,
  setProtocolValue,
  setValue,
  update,
} from '../entity.ts'
import { ProfileLinkSet } from '../profileLinks.ts'
import { AccentColor } from '../values/color.ts'
import { CoverPictureSource, ProfilePictureSource } from '../values/picture.ts'
import { EntityVisibility } from '../values/visibility.ts'

export enum PresenceStatus {
  Busy = 0,
  Offline = 1,
  Online = 2,
}

/** The part of an account that other users can see. */
export class AccountProfile {
  accountId: number
  accentColor: AccentColor
  accountState: P.Account.AccountState | null
  cover: CoverPictureSource
  description: string
  isOnline = false
  lastSeen: Date | null
  links: ProfileLinkSet
  name: string
  profilePicture: ProfilePictureSource
  recordedStatus: P.Account.Status | null
  statusMessage: string
  visibility: EntityVisibility
  constructor(
    accountId: number,
    record: P.Account.Profile,
    { defaultProfilePicture = defaultPictures.profile() }: { defaultProfilePicture?: string } = {},
  ) {
    this.accountId = accountId
    this.accentColor = new AccentColor(record.coverColor)
    this.accountState = record.state ?? null
    this.cover = new CoverPictureSource(record.cover)
    this.description = record.description?.value ?? ''
    this.lastSeen = dateOf(record.lastSeen)
    this.links = new ProfileLinkSet(record)
    this.name = record.name?.value ?? ''
    this.profilePicture = new ProfilePictureSource(record.picture, defaultProfilePicture)
    this.recordedStatus = record.status ?? null
    this.statusMessage = record.statusMessage?.value ?? ''
    this.visibility = new EntityVisibility(record.visibility)
  }
  get id() {
    return this.accountId
  }
  get torvelId() {
    return new P.Id.AccountId(this.accountId)
  }
  get isDeactivated() {
    return this.accountState?.is === 'Deactivated'
  }
  get isDeleted() {
    return this.accountState?.is === 'Deleted'
  }
  get status() {
    return this.isOnline ? PresenceStatus[this.recordedStatus?.is ?? 'Online'] : PresenceStatus.Offline
  }
  /** Whether the account is online and hasn't chosen to appear offline. */
  get appearsOnline() {
    return this.status !== PresenceStatus.Offline
  }
  applyChange(change: P.Account.ProfileChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  setIsOnline(online: boolean) {
    this.isOnline = online
  }
  equals(other: unknown) {
    return isInstanceOf(other, AccountProfile) && other.id === this.id
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.AccountId(this.torvelId), label)
  }
}

const changeHandlers: ChangeHandlers<AccountProfile, P.Account.ProfileChange> = {
  Cover: update('cover'),
  CoverColor: update('accentColor'),
  Description: setValue('description'),
  LastSeen: (profile, seconds) => {
    profile.lastSeen = dateOf(seconds)
  },
  Links: update('links'),
  Listings: ignore,
  Name: setValue('name'),
  Online: setValue('isOnline'),
  Picture: update('profilePicture'),
  State: setProtocolValue('accountState'),
  Status: setProtocolValue('recordedStatus'),
  StatusMessage: setValue('statusMessage'),
  Visibility: update('visibility'),
}
