import { useDebounceFn } from '@vueuse/core'
import { watch } from 'vue'
import * as P from '#protocol'
import type { AccentColor } from '#client/model/values/color.ts'

/** In milliseconds. A picker that is dragged tells its colour every 300, and each that is sent is news to members. */
const REST = 500

interface ProfileChanges<Change> {
  CoverColor(color: P.Rgb.Color): Change
  Description(description: P.Common.Description): Change
  Name(name: P.Common.Name): Change
  StatusMessage(message: P.Common.StatusMessage): Change
}
interface EditedProfile<Change> {
  readonly accentColor: AccentColor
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
    const keepChosen = () => this.chosenColor && edited.applyChange(this.chosenColor)
    watch(() => edited.accentColor.getAccentColor(), keepChosen, { flush: 'sync' })
  }
  abstract get canEdit(): boolean
  abstract change(change: Change): Promise<unknown>

  get canEditName() {
    return this.canEdit
  }
  get description() {
    return this.edited.description
  }
  /** Until the server has it. What comes of earlier ones meanwhile must not take its place. */
  private chosenColor: Change | null = null
  debouncedChangeAccentColor = useDebounceFn(async (change: Change) => {
    try {
      await this.change(change)
    } finally {
      if (this.chosenColor === change) this.chosenColor = null
    }
  }, REST)
  /** The page takes the colour at once; only the last of many is sent. */
  changeAccentColor(color: P.Rgb.Color) {
    const change = this.changes.CoverColor(color)
    this.chosenColor = change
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
