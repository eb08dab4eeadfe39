import { unbuilt } from '../../unbuilt.ts'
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
  matchesResolvedMessage(_message: Message): boolean {
    return unbuilt()
  }
}
