import * as P from '#protocol'
import { groupCalls } from '../calls/groups.ts'
import { memberCalls } from '../calls/members.ts'
import { messageCalls } from '../calls/messages.ts'
import { colorOf, type SeededAccounts } from './people.ts'
import { addPicture, landscape } from './pictures.ts'
import { richText } from './richText.ts'
import { type GroupStory, groups } from './story/groups.ts'
import type { PersonName } from './story/people.ts'

const { Description, Name, State, Visibility } = P.Common
const { ChangeGroupInput, ChangeMemberInput, ChangeMessageInput, GroupChange, MemberChange, Role } = P.Group
const { MessageChange } = P.Chat
const { AccountReactionTime, ReactionChange, ReactionEvent } = P.Reaction
const { GroupPermission, GroupPermissionSet, GroupPermissions } = P.Permission

const POSTER = new P.Id.RoleId(1)
const READING = Object.keys(GroupPermission.TorvelKind).filter(name => name.endsWith('View'))
const POSTING = ['ChatMessageCreate', 'PostCreate', 'PostTagCreate', 'PostTagRemove', 'TagCreate', 'TagEdit']

const these = (names: string[]) =>
  GroupPermissions.Random(new GroupPermissionSet(names.map(name => GroupPermission[name as 'Audit']())))

/** Returns the roles that clients create for a new group. */
const roles = () =>
  new P.Group.Roles(
    [
      new Role({ name: new Name('Owner'), permissions: GroupPermissions.All() }),
      new Role({ name: new Name('Poster'), permissions: these([...READING, ...POSTING]) }),
      new Role({ name: new Name('Reader'), permissions: these(READING) }),
    ].map((role, id) => [new P.Id.RoleId(id), role]),
  )

export function addGroups(accounts: SeededAccounts, emojiIds: Map<string, P.Id.EmojiId>) {
  for (const story of groups) {
    const groupId = createGroup(accounts, story)
    for (const name of story.members.slice(1)) join(accounts, story, groupId, name)
    for (const name of story.invited ?? []) invite(accounts, story, groupId, name, '28')
    for (const [at, line] of story.chat.entries())
      sendMessage(accounts, groupId, new P.Id.MessageId(at), line, emojiIds)
  }
}

function createGroup(accounts: SeededAccounts, { name, about, color, scene, founded, members }: GroupStory) {
  const call = accounts.callAs(members[0]!, founded)
  const profile = new P.Group.Profile({
    name: new Name(name),
    description: new Description(about),
    coverColor: colorOf(color),
    visibility: Visibility.Public(),
    state: State.Active(),
  })
  const change = GroupChange.Create(new P.Group.Group({ profile, roles: roles() }))
  const { groupId } = groupCalls.GroupChangeGroup(new ChangeGroupInput({ change }), call)

  const owner = P.Auth.Creator.GroupId(groupId!)
  const pictures = {
    Picture: addPicture(call, owner, `${name}, picture`, landscape(scene, 400)),
    Cover: addPicture(call, owner, `${name}, cover`, landscape(scene)),
  }
  for (const [kind, uuid] of Object.entries(pictures)) {
    const change = GroupChange.Profile(P.Group.ProfileChange[kind as 'Cover'](uuid))
    groupCalls.GroupChangeGroup(new ChangeGroupInput({ groupId, change }), call)
  }
  return groupId!
}

function invite(
  accounts: SeededAccounts,
  { members }: GroupStory,
  groupId: P.Id.GroupId,
  name: PersonName,
  when: string,
) {
  const change = MemberChange.Invited(new P.Group.Member({ roleId: POSTER }))
  const input = new ChangeMemberInput({ groupId, memberAccountId: accounts.idOf(name), change })
  memberCalls.GroupChangeMember(input, accounts.callAs(members[0]!, when))
}

function join(accounts: SeededAccounts, story: GroupStory, groupId: P.Id.GroupId, name: PersonName) {
  invite(accounts, story, groupId, name, story.founded)
  const input = new ChangeMemberInput({
    groupId,
    memberAccountId: accounts.idOf(name),
    change: MemberChange.Accepted(),
  })
  memberCalls.GroupChangeMember(input, accounts.callAs(name, story.founded))
}

function sendMessage(
  accounts: SeededAccounts,
  groupId: P.Id.GroupId,
  messageId: P.Id.MessageId,
  [when, who, text, reactions = {}]: GroupStory['chat'][number],
  emojiIds: Map<string, P.Id.EmojiId>,
) {
  const change = (by: PersonName, change: P.Chat.MessageChange) =>
    messageCalls.GroupChangeMessage(new ChangeMessageInput({ groupId, messageId, change }), accounts.callAs(by, when))

  const element = richText(text, name => accounts.idOf(name as PersonName).value)
  change(who, MessageChange.Create(new P.Chat.Message({ element })))
  for (const [emoji, fans] of Object.entries(reactions)) {
    const reaction = P.Reaction.Reaction.Emoji(emojiIds.get(emoji)!)
    for (const fan of fans) {
      const time = new AccountReactionTime(accounts.idOf(fan), accounts.callAs(fan, when).now)
      change(fan, MessageChange.Reaction(new ReactionEvent(reaction, ReactionChange.Insert(time))))
    }
  }
}
