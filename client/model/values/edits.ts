import type * as P from '#protocol'
import { dateOf, formatLongDateTime } from '../../util/dates.ts'

interface EditEntry {
  accountId: number | null
  date: Date | null
}

/** An edit without a time counts as the latest. */
const timeOf = ({ created }: P.Common.Edit) => (created ? Number(created.value) : Number.POSITIVE_INFINITY)
const entryOf = ({ accountId, created }: P.Common.Edit): EditEntry => ({
  accountId: accountId?.value ?? null,
  date: dateOf(created),
})

/** The edits of a message, oldest first. */
export class MessageEdits {
  editInformation: EditEntry[]
  editedAt: Date | null
  editedBy: number | null
  constructor(edits?: P.Common.Edits) {
    this.editInformation = [...(edits?.values ?? [])].sort((a, b) => timeOf(a) - timeOf(b)).map(entryOf)
    const latest = this.editInformation.findLast(({ date }) => date) ?? this.editInformation[0]
    this.editedAt = latest?.date ?? null
    this.editedBy = latest?.accountId ?? null
  }
  hasBeenEdited() {
    return this.editedAt !== null && this.editedBy !== null
  }
  /** The full date and time, not a relative time. */
  get timeSince() {
    return this.editedAt ? formatLongDateTime(this.editedAt) : ''
  }
  addEdit(edit: P.Common.Edit) {
    this.editInformation.push(entryOf(edit))
  }
  update(edit: P.Common.Edit) {
    this.addEdit(edit)
    const { accountId, date } = entryOf(edit)
    this.editedAt = date
    this.editedBy = accountId
  }
}
