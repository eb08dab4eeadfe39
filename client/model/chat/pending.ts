import * as P from '#protocol'
import { isConnectionLoss } from '../../util/describeError.ts'
import { ChatMessageBase, type Message, type MessageFields } from './message.ts'

export interface PendingMessageFields extends MessageFields {
  /** Tells the message from all others, in every window. */
  key?: string
  /** The newest message that the chat had when this one was written; null when it was not loaded yet. */
  writtenAfter?: number | null
  /**
   * When that newest message was created: this one is never shown as older, though the clock here may be behind the
   * server's.
   */
  notBefore?: Date | null
  /** Shown only once it has failed. */
  isQuiet?: boolean
  failure?: SendFailure | null
}

/** Why a message was not sent, as its author reads it. */
export interface SendFailure {
  text: string
  /** A refused text has to be changed. */
  kind: 'unanswered' | 'refused' | 'refusedText'
}

/** By so many ms the clock here may be ahead of the server's. */
const CLOCK_DIFFERENCE = 60_000

/** Stands in the window from the moment the user sends until the stored message arrives. */
export class PendingMessage extends ChatMessageBase {
  identifier: number
  readonly key: string
  /** Why the last try failed. */
  failure: SendFailure | null
  /** Whether it outlives the page. */
  isOnDisk = false
  isQuiet: boolean
  readonly written: Date
  writtenAfter: number | null
  constructor(
    identifier: number,
    { key = crypto.randomUUID(), notBefore, writtenAfter = -1, ...fields }: PendingMessageFields,
  ) {
    super({ ...fields, created: notBefore && notBefore > fields.created ? notBefore : fields.created })
    this.identifier = identifier
    this.key = key
    this.failure = fields.failure ?? null
    this.isQuiet = fields.isQuiet ?? false
    this.written = fields.created
    this.writtenAfter = writtenAfter
  }
  get error() {
    return this.failure?.text ?? null
  }
  setError(text: string, kind: SendFailure['kind'] = 'unanswered') {
    this.failure = { text, kind }
    this.isQuiet = false
  }
  /** Whether the server may have the message, though no answer has said so. */
  get mayBeStored() {
    return !this.failure || this.failure.kind === 'unanswered'
  }
  /** On its way, a text with formats is taken for any other of its author that has some; once it failed, for its like. */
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

/** The server answers with a sentence when it is the text that it doesn't take. */
export function kindOfFailure(error: unknown): SendFailure['kind'] {
  if (!(error instanceof P.Error.Error) || isConnectionLoss(error)) return 'unanswered'
  return error.IsOfKind('Message') ? 'refusedText' : 'refused'
}
