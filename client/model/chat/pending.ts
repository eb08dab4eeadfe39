import * as P from '#protocol'
import { describeError, isConnectionLoss } from '../../util/describeError.ts'
import { ChatMessageBase, type Message, type MessageFields } from './message.ts'

export interface PendingMessageFields extends MessageFields {
  /** The newest message that the chat had by then. */
  writtenAfter?: number | null
  /** When that one was created: the clock here may be behind the server's. */
  notBefore?: Date | null
  /** Shown only once it has failed. */
  isQuiet?: boolean
}

/** Why a message was not sent, as its author reads it. */
export interface SendFailure {
  text: string
  /** Without an answer, the server may have the message. A refused text has to be changed. */
  kind: 'unanswered' | 'refused' | 'refusedText'
}

/** By so many ms the clock here may be ahead of the server's. */
const CLOCK_DIFFERENCE = 60_000

/** Stands in the window from the moment the user sends until the stored message arrives. */
export class PendingMessage extends ChatMessageBase {
  identifier: number
  /** Of the last try. */
  failure: SendFailure | null = null
  isQuiet: boolean
  private readonly written: Date
  writtenAfter: number | null
  constructor(
    identifier: number,
    { writtenAfter = null, notBefore, isQuiet = false, ...fields }: PendingMessageFields,
  ) {
    super({ ...fields, created: notBefore && notBefore > fields.created ? notBefore : fields.created })
    this.identifier = identifier
    this.isQuiet = isQuiet
    this.written = fields.created
    this.writtenAfter = writtenAfter
  }
  get error() {
    return this.failure?.text ?? null
  }
  setError(error: unknown) {
    this.failure = { text: describeError(error), kind: kindOf(error) }
    this.isQuiet = false
  }
  matchesResolvedMessage(message: Message) {
    const mayBeStored = !this.failure || this.failure.kind === 'unanswered'
    return (
      mayBeStored && this.fromSameAccount(message) && this.precedes(message) && this.element.equals(message.element)
    )
  }
  private precedes({ id, created }: Message) {
    if (this.writtenAfter !== null) return id > this.writtenAfter
    return created.getTime() > this.written.getTime() - CLOCK_DIFFERENCE
  }
}

/** The server answers with a sentence when it is the text that it doesn't take. */
function kindOf(error: unknown): SendFailure['kind'] {
  if (!(error instanceof P.Error.Error) || isConnectionLoss(error)) return 'unanswered'
  return error.IsOfKind('Message') ? 'refusedText' : 'refused'
}
