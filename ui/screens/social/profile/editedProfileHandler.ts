import { useDebounceFn } from '@vueuse/core'
import * as P from '#protocol'

interface ProfileChanges<Change> {
  CoverColor(color: P.Rgb.Color): Change
  Description(description: P.Common.Description): Change
  Name(name: P.Common.Name): Change
  StatusMessage(message: P.Common.StatusMessage): Change
}
interface EditedProfile<Change> {
  readonly description: string
  applyChange(change: Change): void
}

/** What the handlers of accounts and of groups have in common: both are edited on their card. */
export abstract class EditedProfileHandler<Change> {
  readonly auditRoute = null
  readonly canAudit = false
  readonly canView = true
  readonly hasStatusMessage = true
  private readonly edited: EditedProfile<Change>
  private readonly changes: ProfileChanges<Change>
  constructor(edited: EditedProfile<Change>, changes: ProfileChanges<Change>) {
    this.edited = edited
    this.changes = changes
  }
  abstract get canEdit(): boolean
  abstract change(change: Change): Promise<unknown>

  get canEditName() {
    return this.canEdit
  }
  get description() {
    return this.edited.description
  }
  debouncedChangeAccentColor = useDebounceFn((change: Change) => this.change(change))
  /** The page takes the colour at once; only the last of many is sent. */
  changeAccentColor(color: P.Rgb.Color) {
    const change = this.changes.CoverColor(color)
    this.edited.applyChange(change)
    return this.debouncedChangeAccentColor(change)
  }
  changeDescription(text: string) {
    return this.change(this.changes.Description(new P.Common.Description(text)))
  }
  changeName(name: string) {
    return this.change(this.changes.Name(new P.Common.Name(name)))
  }
  changeStatusMessage(text: string) {
    return this.change(this.changes.StatusMessage(new P.Common.StatusMessage(text)))
  }
}
