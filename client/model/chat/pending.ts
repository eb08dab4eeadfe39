import { ChatMessageBase, type Message, type MessageFields } from './message.ts'

/** Stands in the window from the moment the user sends until the stored message arrives. */
export class PendingMessage extends ChatMessageBase {
  identifier: number
  /** What went wrong with the last try. */
  error: string | null = null
  constructor(identifier: number, fields: MessageFields) {
    super(fields)
    this.identifier = identifier
  }
  setError(text: string) {
    this.error = text
  }
  /** Rich texts, which have no plain one, all count as equal: the server may have written them another way. */
  matchesResolvedMessage(message: Message) {
    return this.fromSameAccount(message) && this.element.plainText === message.element.plainText
  }
}
