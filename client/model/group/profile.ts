import * as P from '#protocol'
import { defaultPictures } from '../../images.ts'
import { applyChangeHandler, attachment, type ChangeHandlers, EntityModel, setValue, update } from '../entity.ts'
import { ProfileLinkSet } from '../profileLinks.ts'
import { AccentColor } from '../values/color.ts'
import { CoverPictureSource, ProfilePictureSource } from '../values/picture.ts'
import { EntityState } from '../values/state.ts'
import { EntityVisibility } from '../values/visibility.ts'

export class GroupProfile extends EntityModel<P.Id.GroupId> {
  accentColor: AccentColor
  cover: CoverPictureSource
  description: string
  links: ProfileLinkSet
  name: string
  profilePicture: ProfilePictureSource
  state: EntityState
  statusMessage: string
  visibility: EntityVisibility
  constructor(id: P.Id.GroupId, record: P.Group.Profile) {
    super(id)
    this.accentColor = new AccentColor(record.coverColor)
    this.cover = new CoverPictureSource(record.cover)
    this.description = record.description?.value ?? ''
    this.links = new ProfileLinkSet(record)
    this.name = record.name?.value ?? ''
    this.profilePicture = new ProfilePictureSource(record.picture, defaultPictures.group())
    this.state = new EntityState(record.state)
    this.statusMessage = record.statusMessage?.value ?? ''
    this.visibility = new EntityVisibility(record.visibility)
  }
  applyChange(change: P.Group.ProfileChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.GroupId(this.torvelId), label)
  }
}

const changeHandlers: ChangeHandlers<GroupProfile, P.Group.ProfileChange> = {
  Cover: update('cover'),
  CoverColor: update('accentColor'),
  Description: setValue('description'),
  Links: update('links'),
  Name: setValue('name'),
  Picture: update('profilePicture'),
  State: update('state'),
  StatusMessage: setValue('statusMessage'),
  Visibility: update('visibility'),
}
