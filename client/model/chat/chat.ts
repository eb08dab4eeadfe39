import type * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import {
  applyChangeHandler,
  type ChangeHandlers,
  EntityModel,
  ignore,
  type Qualified,
  type RecordCheck,
  recordCheck,
  throwOnChange,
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
    applyChangeHandler(this, changeHandlers, change)
  }
}

const LOCATION = 'Chat/applyChange'
const changeHandlers: ChangeHandlers<Chat, P.Chat.ChatChange> = {
  MessageCount: ignore,
  Messages: (_, change) =>
    change.Match({
      Progress: ignore,
      Message: throwOnChange(LOCATION, 'Message changes should be applied to the message itself.'),
    }),
  State: (chat, state) => {
    chat.state = ChatState[state.is]
  },
  Create: throwOnChange(LOCATION, 'Create changes should not be applied to an existing chat.'),
}
