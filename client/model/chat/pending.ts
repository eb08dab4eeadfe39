import { ChatMessageBase, type Message, type MessageFields } from './message.ts'

export interface PendingMessageFields extends MessageFields {
  /** The newest message that the chat had by then. */
  writtenAfter?: number | null
  /** When that one was created: the clock here may be behind the server's. */
  notBefore?: Date | null
}

/** Stands in the window from the moment the user sends until the stored message arrives. */
export class PendingMessage extends ChatMessageBase {
  identifier: number
  /** What went wrong with the last try. */
  error: string | null = null
  readonly writtenAfter: number | null
  constructor(identifier: number, { writtenAfter = null, notBefore, ...fields }: PendingMessageFields) {
    super({ ...fields, created: notBefore && notBefore > fields.created ? notBefore : fields.created })
    this.identifier = identifier
    this.writtenAfter = writtenAfter
  }
  setError(text: string) {
    this.error = text
  }
  /** Rich texts, which have no plain one, all count as equal: the server may have written them another way. */
  matchesResolvedMessage(message: Message) {
    const isLater = this.writtenAfter === null || message.id > this.writtenAfter
    return isLater && this.fromSameAccount(message) && this.element.plainText === message.element.plainText
  }
}
