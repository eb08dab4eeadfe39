import type * as P from '#protocol'
import { readCreatableEvent } from '../../model/kinds.ts'
import { routeParamNumber } from '../../navigation/params.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import { useRouteStore } from '../route.ts'

/**
 * What a new notification asks of the user. `seen`: the page shows what it is about. `listed`: it does, among so much
 * else that it is only seen once it is in sight. `unseen`: it doesn't. `settled`: it is never worth a badge. `quiet`: it
 * counts, without a sound.
 */
export type Attention = 'seen' | 'listed' | 'unseen' | 'settled' | 'quiet'

const ifSeen = (seen: boolean): Attention => (seen ? 'seen' : 'unseen')
const same = (shown: number | null, id?: AnyId | null) => id != null && shown === idValue(id)
const isOpen = (name: string) => useRouteStore().currentRoute?.name === name

export function attentionFor(kind: P.Notification.NotificationKind): Attention {
  const { change } = kind.value
  if (!change) return 'quiet'
  if (change.is === 'Creatable') return toCreatable(change.value as P.Creatable.CreatableEvent)
  return kind.IsOfKind('AccountEvent') ? toAccount(kind.value.change!) : toGroup(kind.value as P.Group.GroupEvent)
}

function toCreatable(event: P.Creatable.CreatableEvent): Attention {
  const read = readCreatableEvent(event)
  return read ? ifSeen(same(routeParamNumber(useRouteStore().currentRoute, read.row.routeParam), read.id)) : 'quiet'
}

function toAccount(change: P.Account.AccountChange): Attention {
  if (change.IsOfKind('Friend')) return toFriend(change.value.change)
  if (change.is !== 'PlayIds') return 'settled'
  const { is, value: playId } = change.value as P.Common.EntryChange
  return is === 'Insert' ? ifSeen(same(useRouteStore().getPlayId(), playId)) : 'settled'
}

function toFriend(change: P.Account.FriendChange): Attention {
  if (change.IsOfKind('Accepted')) return ifSeen(isOpen('account:friends'))
  if (change.IsOfKind('Invited') && change.value.is === 'Receiver')
    return ifSeen(isOpen('account:friends:inboundRequests'))
  return 'settled'
}

function toGroup({ groupId, change }: P.Group.GroupEvent): Attention {
  const route = useRouteStore()
  if (change?.IsOfKind('Chat')) {
    if (!same(route.getChatId(), change.value.chatId)) return 'unseen'
    return isToBeSeen(change.value.change) ? 'listed' : 'seen'
  }
  const inGroup = same(route.getGroupId(), groupId)
  if (change?.IsOfKind('Member')) return ifSeen(inGroup && isOpen('group:members'))
  if (change?.IsOfKind('Role'))
    return ifSeen(inGroup && (isOpen('group:roles') || same(route.getRoleId(), change.value.roleId)))
  return change?.is === 'Post' ? 'quiet' : 'settled'
}

/** A message that was deleted isn't. */
function isToBeSeen(change: P.Chat.ChatChange) {
  const written = change.IsOfKind('Messages') && change.value.IsOfKind('Message') ? change.value.value : null
  return written !== null && (written as P.Chat.MessageEvent).change.is !== 'State'
}
