import * as P from '#protocol'
import { rowsInBoundary } from '../boundary.ts'
import { refuse } from '../refusal.ts'
import type { Handlers } from './handler.ts'

export const notificationCalls = {
  NotificationGetNotifications({ boundary }, call) {
    const { accountId } = call.caller()
    if (!boundary) throw refuse.usage('The range of notifications is missing')
    const notifications = rowsInBoundary(call.data.notifications, accountId, boundary)
    if (boundary.IsOfKind('At') && !notifications.length) throw refuse.notFound('No such notification')
    return new P.Notification.Notifications(notifications)
  },
} satisfies Partial<Handlers>
