import type * as P from '#protocol'
import { unbuilt } from '../../unbuilt.ts'

export interface EditEntry {
  accountId: number | null
  date: Date | null
}

/** Who edited a message, and when: oldest first. */
export class MessageEdits {
  editInformation: EditEntry[] = []
  editedAt: Date | null = null
  editedBy: number | null = null
  constructor(edits?: P.Common.Edits) {
    if (edits) unbuilt()
  }
  hasBeenEdited() {
    return this.editedAt !== null && this.editedBy !== null
  }
  get timeSince(): string {
    return unbuilt()
  }
  addEdit(_edit: P.Common.Edit): void {
    unbuilt()
  }
  update(_edit: P.Common.Edit): void {
    unbuilt()
  }
}
