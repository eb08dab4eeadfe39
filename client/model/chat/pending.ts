import * as P from '#protocol'
import { isConnectionLoss } from '../../util/describeError.ts'
import { ChatMessageBase, type Message, type MessageFields } from './message.ts'

export interface PendingMessageFields extends MessageFields {
  /** Identifies the message across all windows. */
  key?: string
  /** ID of the chat's newest message when this message was written, or null if the chat wasn't loaded yet. */
  writtenAfter?: number | null
  /**
   * Creation date of that newest message. This message is never shown with an earlier date, even if the local clock is
   * behind the server's.
   */
  earliestDate?: Date | null
  /** Whether the message stays hidden unless sending fails. */
  isHiddenWhilePending?: boolean
  failure?: SendFailure | null
}

/** The reason why a message wasn't sent, as shown to its author. */
export interface SendFailure {
  text: string
  /** For `refusedText`, the author must change the text before sending it again. */
  kind: 'unanswered' | 'refused' | 'refusedText'
}

/** Maximum time by which the local clock may be ahead of the server's, in milliseconds. */
const CLOCK_DIFFERENCE = 60_000

/** A message that the chat shows from the moment it is sent until the stored message arrives. */
export class PendingMessage extends ChatMessageBase {
  identifier: number
  readonly key: string
  /** The reason why the last attempt failed. */
  failure: SendFailure | null
  /** Whether the message is stored on disk, so that it survives closing the page. */
  isOnDisk = false
  isHiddenWhilePending: boolean
  readonly written: Date
  writtenAfter: number | null
  constructor(
    identifier: number,
    { key = crypto.randomUUID(), earliestDate, writtenAfter = -1, ...fields }: PendingMessageFields,
  ) {
    super({ ...fields, created: earliestDate && earliestDate > fields.created ? earliestDate : fields.created })
    this.identifier = identifier
    this.key = key
    this.failure = fields.failure ?? null
    this.isHiddenWhilePending = fields.isHiddenWhilePending ?? false
    this.written = fields.created
    this.writtenAfter = writtenAfter
  }
  get error() {
    return this.failure?.text ?? null
  }
  setError(text: string, kind: SendFailure['kind'] = 'unanswered') {
    this.failure = { text, kind }
    this.isHiddenWhilePending = false
  }
  /** Whether the server may have stored the message without confirming it. */
  get mayBeStored() {
    return !this.failure || this.failure.kind === 'unanswered'
  }
  /**
   * Whether a stored message is this one. While this message is being sent, a formatted text matches any formatted text
   * of the same author. After a failure, the texts must be equal.
   */
  matchesResolvedMessage(message: Message) {
    if (!this.mayBeStored || !this.precedes(message) || !this.fromSameAccount(message)) return false
    const isAlike = !this.failure && this.element.plainText === message.element.plainText
    return isAlike || this.element.equals(message.element)
  }
  private precedes({ id, created }: Message) {
    if (this.writtenAfter !== null) return id > this.writtenAfter
    return created.getTime() > this.written.getTime() - CLOCK_DIFFERENCE
  }
}

/** Classifies an error. The server responds with an error of the kind `Message` if it refuses the text itself. */
export function classifySendError(error: unknown): SendFailure['kind'] {
  if (!(error instanceof P.Error.Error) || isConnectionLoss(error)) return 'unanswered'
  return error.IsOfKind('Message') ? 'refusedText' : 'refused'
}
