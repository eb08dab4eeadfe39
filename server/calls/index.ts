import { accountCalls } from './accounts.ts'
import { bootCalls } from './boot.ts'
import { creatableCalls } from './creatables.ts'
import { deviceCalls } from './devices.ts'
import { emailCalls } from './emails.ts'
import { friendCalls } from './friends.ts'
import { groupCalls } from './groups.ts'
import type { Handlers } from './handler.ts'
import { memberCalls } from './members.ts'
import { messageCalls } from './messages.ts'
import { notificationCalls } from './notifications.ts'
import { orderCalls } from './orders.ts'
import { searchCalls } from './search.ts'
import { signInCalls } from './signIn.ts'

export { preprocessors } from './signIn.ts'

/** Handlers for every call that a client can send. */
export const handlers: Handlers = {
  ...signInCalls,
  ...bootCalls,
  ...accountCalls,
  ...deviceCalls,
  ...emailCalls,
  ...friendCalls,
  ...groupCalls,
  ...memberCalls,
  ...messageCalls,
  ...notificationCalls,
  ...creatableCalls,
  ...orderCalls,
  ...searchCalls,
}
