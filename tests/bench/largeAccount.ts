import * as P from '#protocol'
import { buildDefaultGroup } from '#client/model/group/defaultGroup.ts'
import type { Data } from '#server/data/data.ts'
import { groupEvent } from '#server/calls/events.ts'
import { enterGroup } from '#server/people/membership.ts'
import { notify } from '#server/notify.ts'
import { addAccount, addEmail } from '#server/people/people.ts'
import { callContext } from '#server/seed/callContext.ts'
import { byAccount, colorOf } from '#server/seed/people.ts'
import { addPicture, landscape } from '#server/seed/pictures.ts'
import { messageContent } from '../client/messages.ts'

const { ChatChange, ChatEvent, MessageChange, MessageEvent, MessagesChange } = P.Chat
const { GroupChange } = P.Group
const { NotificationKind } = P.Notification

const FRIENDS = 2000
const GROUPS = 303
const MEMBERS = 30
const MESSAGES = 20_000
const NOTIFICATIONS = 5000
const MINUTE = 60n

const list = <T>(length: number, make: (at: number) => T) =>
  Array.from({ length: Math.round(length) }, (_, at) => make(at))

/**
 * Fills an account with the friends, groups, messages and unread notifications of years of use. Half of all messages
 * are in the first group. `size` scales all numbers: 0.1 creates a tenth of the data.
 */
export function fillAccount(data: Data, owner: P.Id.AccountId, size = 1) {
  return data.transaction(() => {
    const call = callContext(data, owner.value, '0')
    const ago = (minutes: number) => new P.Torvel.SecondClock(call.now.value - BigInt(minutes) * MINUTE)
    const picture = (name: string, at: number) => {
      const hue = (more: number) => `hsl(${(at * 47 + more) % 360} 50% 60%)`
      return addPicture(call, byAccount(call), name, landscape([0, 60, 120, 180, 240].map(hue), 400))
    }

    const friends = list(FRIENDS * size, at => {
      const name = new P.Common.Name(`Friend ${at}`)
      const account = addAccount(data, addEmail(data, `friend${at}@example.org`, ago(9000)), ago(9000), { name })
      account.profile!.picture = picture(name.value, at)
      data.accounts.put(account.id!.value, account)
      return account.id!
    })
    const account = data.accounts.get(owner.value)!
    const friend = new P.Account.Friend({ created: ago(8000), state: P.Account.FriendState.Active() })
    account.friends = new P.Account.Friends(friends.map(id => [P.Account.FriendId.AccountId(id), friend]))
    data.accounts.put(owner.value, account)

    const groups = list(GROUPS * size, at => {
      const id = new P.Id.GroupId(data.nextId('group'))
      const group = buildDefaultGroup(owner, `Group ${at}`, 'Everything about it', P.Common.Visibility.Public())
      const members = list(Math.min(MEMBERS, friends.length), more => friends[(at * 7 + more) % friends.length]!)
      for (const member of members)
        group.members!.add(
          member,
          new P.Group.Member({ roleId: new P.Id.RoleId(1), state: P.Group.MemberState.Active(), created: ago(7000) }),
        )
      Object.assign(group, { id, chat: new P.Chat.ChatMeta({ chatId: new P.Id.ChatId(data.nextId('chat')) }) })
      Object.assign(group.profile!, { picture: picture(`Group ${at}`, at), coverColor: colorOf([at % 256, 120, 180]) })
      data.groups.put(id.value, group)
      enterGroup(call, owner.value, id)
      return { id, chatId: group.chat!.chatId!, members }
    })

    const total = Math.round(MESSAGES * size)
    const written = groups.map(() => 0)
    for (let at = 0; at < total; at++) {
      const where = at % 2 ? 0 : (at / 2) % groups.length
      const { id: groupId, chatId, members } = groups[where]!
      const isNews = at >= total - NOTIFICATIONS * size
      // Users get no notifications about their own messages.
      const accountId = !isNews && at % 5 === 0 ? owner : members[(at >> 3) % members.length]!
      const id = new P.Id.MessageId(written[where]!++)
      const element = messageContent(`Number ${id.value} and so on `.repeat(1 + ((at * 7) % 20)))
      const created = ago(total - at)
      const message = new P.Chat.Message({ id, accountId, created, element, state: P.Common.State.Active() })
      data.messages.put([groupId.value, id.value], message)
      if (!isNews) continue
      const event = new MessageEvent(id, MessageChange.Create(message))
      const change = GroupChange.Chat(new ChatEvent(chatId, ChatChange.Messages(MessagesChange.Message(event))))
      const author = { ...call, caller: () => ({ ...call.caller(), accountId: accountId.value }), now: created }
      notify(author, [owner.value], NotificationKind.GroupEvent(groupEvent(author, groupId.value, change)))
    }
    return { groups: groups.map(({ id }, at) => ({ id: id.value, newest: written[at]! - 1 })) }
  })
}
