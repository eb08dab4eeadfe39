import type * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import {
  applyArm,
  type Arms,
  EntityModel,
  ignore,
  type Qualified,
  type RecordCheck,
  recordCheck,
  refuse,
} from '../entity.ts'

export const assertIsQualifiedChat: RecordCheck<P.Chat.Chat, 'id'> = recordCheck('Chat', ['id'])

export enum ChatState {
  Active = 0,
  Locked = 1,
}

export class Chat extends EntityModel<P.Id.ChatId> {
  created: Date | null
  state: ChatState
  constructor(record: Qualified<P.Chat.Chat, 'id'>) {
    super(record.id)
    this.created = dateOf(record.created)
    this.state = ChatState[record.state?.is ?? 'Active']
  }
  applyChange(change: P.Chat.ChatChange) {
    applyArm(this, arms, change)
  }
}

const LOCATION = 'Chat/applyChange'
const arms: Arms<Chat, P.Chat.ChatChange> = {
  MessageCount: ignore,
  Messages: (_, change) =>
    change.Match({
      Progress: ignore,
      Message: refuse(LOCATION, 'Message changes should be applied to the message itself.'),
    }),
  State: (chat, state) => {
    chat.state = ChatState[state.is]
  },
  Create: refuse(LOCATION, 'Create changes should not be applied to an existing chat.'),
}
