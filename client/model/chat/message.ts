import type * as P from '#protocol'
import { formatLongDateTime, fromSecondClock, isSameDay } from '../../util/dates.ts'
import { AttachmentSet } from '../attachments.ts'
import {
  applyChangeHandler,
  attachment,
  type ChangeHandlers,
  type Qualified,
  type RecordCheck,
  recordCheck,
  throwOnChange,
} from '../entity.ts'
import { MessageEdits } from '../values/edits.ts'
import { EntityReactions } from '../values/reactions.ts'
import { EntityState } from '../values/state.ts'
import type { MessageContext } from './context.ts'
import { EnsuredElement } from './element.ts'

type Required = 'accountId' | 'created' | 'element' | 'id'
export const assertIsQualifiedMessage: RecordCheck<P.Chat.Message, Required> = recordCheck('Message', [
  'accountId',
  'created',
  'element',
  'id',
])

export interface MessageFields {
  accountId: P.Id.AccountId
  created: Date
  element: P.Display.Element
  reactions?: P.Reaction.Reactions
  state?: P.Common.State
}

/** The common part of stored and pending messages, so that a chat can render both in the same way. */
export class ChatMessageBase {
  created: Date
  element: EnsuredElement
  reactions: EntityReactions
  state: EntityState
  torvelAccountId: P.Id.AccountId
  constructor({ accountId, created, element, reactions, state }: MessageFields) {
    this.created = created
    this.element = new EnsuredElement(element)
    this.reactions = new EntityReactions(reactions)
    this.state = new EntityState(state)
    this.torvelAccountId = accountId
  }
  get accountId() {
    return this.torvelAccountId.value
  }
  get latest() {
    return this.created
  }
  /** The full date and time, not a relative time. */
  get timeSince() {
    return this.created ? formatLongDateTime(this.created) : ''
  }
  updateElement(element: P.Display.Element) {
    this.element.update(element)
  }
  updateReactions({ reaction, change }: P.Reaction.ReactionEvent) {
    this.reactions.applyReactionChange(reaction, change)
  }
  updateState(state: P.Common.State) {
    this.state.update(state)
  }
  fromSameAccount(other?: ChatMessageBase | null) {
    return other?.accountId === this.accountId
  }
  wasCreatedSameDateAs(other: ChatMessageBase) {
    return isSameDay(this.created, other.created)
  }
}

/** A message that the server has stored. Its ID is unique within its chat only. */
export class Message extends ChatMessageBase {
  attachments: AttachmentSet
  attachmentTarget: P.Attachment.AttachmentTarget
  context: MessageContext
  edits: MessageEdits
  readonly torvelId: P.Id.MessageId
  constructor(
    record: Qualified<P.Chat.Message, Required>,
    attachmentTarget: P.Attachment.AttachmentTarget,
    context: MessageContext,
  ) {
    super({ ...record, created: fromSecondClock(record.created) })
    this.attachments = new AttachmentSet(record.attachments)
    this.attachmentTarget = attachmentTarget
    this.context = context
    this.edits = new MessageEdits(record.edits)
    this.torvelId = record.id
  }
  get id() {
    return this.torvelId.value
  }
  override get latest() {
    return this.edits.editedAt ?? this.created
  }
  applyChange(change: P.Chat.MessageChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(this.attachmentTarget, label)
  }
}

const changeHandlers: ChangeHandlers<Message, P.Chat.MessageChange> = {
  Attachments: (message, change) => message.attachments.update(change),
  Element: (message, element) => message.updateElement(element),
  Reaction: (message, event) => message.updateReactions(event),
  State: (message, state) => message.updateState(state),
  Create: throwOnChange('Message/applyChange', 'Create changes should not be applied to an existing message.'),
}
