import type * as P from '#protocol'
import { type TextKeyIn, t } from '#ui/kit/i18n/i18n.ts'

export type AccountKind = P.ChangeKind.AccountChangeKind['is']
export type GroupKind = P.ChangeKind.GroupChangeKind['is']
/** List of sections, each with the translation key of its title and the labels for its kinds of changes. */
export type PreferenceTable<Kind extends string> = [term: TextKeyIn<'terms'>, labels: { [kind in Kind]?: string }][]

/** Returns the labels for adding and removing one type of item. */
function collection<Noun extends string>(noun: Noun, term: TextKeyIn<'terms', '.single'>) {
  const label = (change: 'added' | 'removed') =>
    t(`modules.notificationPreferences.prompts.${change}.label`, { item: t(`terms.${term}.single`) })
  return {
    [`Creatables${noun}IdsInsert`]: label('added'),
    [`Creatables${noun}IdsRemove`]: label('removed'),
  } as Record<`Creatables${Noun}Ids${'Insert' | 'Remove'}`, string>
}

export const ACCOUNT_PREFERENCES: PreferenceTable<AccountKind> = [
  [
    'friend.plural',
    {
      FriendAccepted: 'Friend Request Accepted',
      FriendCancelled: 'Friend Request Cancelled',
      FriendRejected: 'Friend Request Rejected',
      FriendUnfriended: 'Unfriended',
    },
  ],
  ['group.plural', { GroupsInsert: 'Group Added', GroupsRemove: 'Group Removed' }],
  ['library.single', collection('Library', 'library')],
  ['order.plural', collection('Order', 'order')],
  ['play.plural', { PlayInsert: 'Play Added', PlayRemove: 'Play Removed' }],
  ['wallet.plural', collection('Wallet', 'wallet')],
]

export const GROUP_PREFERENCES: PreferenceTable<GroupKind> = [
  ['asset.plural', collection('Asset', 'asset')],
  ['catalog.plural', collection('Catalog', 'catalog')],
  [
    'chat.single',
    {
      ChatCreate: 'Chat Creation',
      ChatProgressStarted: 'Started Typing Chat Message',
      ChatProgressStopped: 'Stopped Typing Chat Message',
      ChatMessageCount: 'Message Count Changed',
      ChatMessageCreate: 'New Message',
      ChatMessageElement: 'Message Edited',
      ChatMessageReactionInsert: 'Message Reacted To',
      ChatMessageReactionRemove: 'Message Unreacted To',
      ChatMessageState: 'Message Deleted',
      ChatState: 'Chat Deleted',
    },
  ],
  ['experience.plural', collection('Creation', 'experience')],
  ['experienceList.plural', collection('CreationList', 'experienceList')],
  ['document.plural', collection('Document', 'document')],
  ['emoji.plural', collection('Emoji', 'emoji')],
  ['gallery.plural', collection('Gallery', 'gallery')],
  ['kit.single', collection('Kit', 'kit')],
  [
    'member.plural',
    {
      MemberAccepted: 'Invite Accepted',
      MemberDeclined: 'Invite Declined',
      MemberInvited: 'Invite Sent',
      MemberLeft: 'Member Left',
      MemberRemoved: 'Member Removed',
      MemberRole: 'Member Role Changed',
    },
  ],
  ['notebook.plural', collection('Notebook', 'notebook')],
  ['order.plural', collection('Order', 'order')],
  [
    'post.plural',
    {
      PostCreate: 'New Post',
      PostElement: 'Post Content',
      PostProgressStarted: 'Started Typing Post',
      PostProgressStopped: 'Stopped Typing Post',
      PostReactionInsert: 'Post Reacted To',
      PostState: 'Post Deleted',
      PostTagIds: 'Post Tags',
      PostTitle: 'Post Title',
      PostReactionRemove: 'Post Unreacted To',
      PostChatCreate: 'Chat Created',
      PostChatProgressStarted: 'Started Typing Message',
      PostChatProgressStopped: 'Stopped Typing Message',
      PostChatMessageCount: 'Message Count Changed',
      PostChatMessageCreate: 'Message Created',
      PostChatMessageElement: 'Message Edited',
      PostChatMessageReactionInsert: 'Message Reacted To',
      PostChatMessageReactionRemove: 'Message Unreacted To',
      PostChatMessageState: 'Message Deleted',
      PostChatState: 'Chat Deleted',
    },
  ],
  ['product.plural', collection('Product', 'product')],
  [
    'profile.single',
    {
      ProfileCoverColor: 'Accent Color',
      ProfileCover: 'Cover Picture',
      ProfileDescription: 'Description',
      ProfileLinks: 'Links',
      ProfileName: 'Name',
      ProfilePicture: 'Profile Picture',
      ProfileStatusMessage: 'Status Message',
      ProfileVisibility: 'Visibility',
    },
  ],
  ['reactable.plural', collection('Reactables', 'reactable')],
  [
    'role.plural',
    {
      RoleCreate: 'New Role',
      RoleDescription: 'Role Description',
      RoleName: 'Role Name',
      RolePermissions: 'Role Permissions',
      RoleState: 'Role Deleted',
    },
  ],
  ['taskList.plural', collection('TaskList', 'taskList')],
  ['wallet.plural', collection('Wallet', 'wallet')],
]
