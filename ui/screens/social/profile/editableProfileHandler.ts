import { useDebounceFn } from '@vueuse/core'
import { watch } from 'vue'
import * as P from '#protocol'
import type { AccentColor } from '#client/model/values/color.ts'

/**
 * Delay before a chosen color is sent, in milliseconds. A color picker emits a color every 300 ms while it's dragged,
 * and members are notified of each one that is sent.
 */
const COLOR_DELAY = 500

interface ProfileChanges<Change> {
  CoverColor(color: P.Rgb.Color): Change
  Description(description: P.Common.Description): Change
  Name(name: P.Common.Name): Change
  StatusMessage(message: P.Common.StatusMessage): Change
}
interface EditableProfile<Change> {
  readonly accentColor: AccentColor
  readonly description: string
  applyChange(change: Change): void
}

/** Base class for the handlers of accounts and groups, which are both edited on their profile card. */
export abstract class EditableProfileHandler<Change> {
  readonly auditRoute = null
  readonly canAudit = false
  readonly canView = true
  readonly hasStatusMessage = true
  private readonly edited: EditableProfile<Change>
  private readonly changes: ProfileChanges<Change>
  constructor(edited: EditableProfile<Change>, changes: ProfileChanges<Change>) {
    this.edited = edited
    this.changes = changes
    const reapplyChosenColor = () => this.chosenColor && edited.applyChange(this.chosenColor)
    watch(() => edited.accentColor.getAccentColor(), reapplyChosenColor, { flush: 'sync' })
  }
  abstract get canEdit(): boolean
  abstract change(change: Change): Promise<unknown>

  get canEditName() {
    return this.canEdit
  }
  get description() {
    return this.edited.description
  }
  /** Latest chosen color, until the server has stored it. Updates with earlier colors must not replace it. */
  private chosenColor: Change | null = null
  debouncedChangeAccentColor = useDebounceFn(async (change: Change) => {
    try {
      await this.change(change)
    } finally {
      if (this.chosenColor === change) this.chosenColor = null
    }
  }, COLOR_DELAY)
  /** Shows the color at once, but sends only the last one of several quick changes. */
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
