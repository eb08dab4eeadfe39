import { separateWords, type Words } from '../util/text.ts'

/** The headings of all events. Most texts are derived from the words of their key. */

/** Keys whose heading consists of the words of the key, as prefixes with their suffixes. */
const SAME_AS_KEY = {
  Account: 'Blocked Created Unblocked',
  Asset: 'Added Removed',
  Attachment: 'Added Removed',
  Catalog: 'Added Removed',
  Chat: 'Locked Message MessageCount State',
  Creation: 'Added ListsReordered Removed',
  CreationList: 'Added Create Removed',
  Document: 'Added Removed',
  Emoji: 'Added Removed',
  Friend: 'Invited RequestAccepted RequestCancelled RequestRejected',
  Gallery: 'Added Removed',
  Group: 'Added Blocked ListsReordered Favorited Removed Unblocked Unfavorited',
  GroupList: 'Created Reordered',
  Kit: 'Added Removed',
  Library: 'Added Removed',
  Member: 'Left Removed',
  Notebook: 'Added Removed',
  Order: 'Added Removed',
  Play: 'Added Finished Removed',
  Product: 'Added Removed',
  Reactables: 'Added EmojiInserted EmojiRemoved Removed',
  Tag: 'Added Removed',
  TagList: 'Added Removed',
  Task: 'Assigned Unassigned',
  TaskList: 'Added Removed',
  Variant: 'Added Removed',
  Wallet: 'Added Removed',
  '': 'AttachToTask Baseline CreatorNotFound EmailEvent Error RemovedFromTask Unfriended',
} as const

/** Keys whose heading ends in " Changed", as prefixes with their suffixes. */
const CHANGED = {
  Asset: 'Creator Kind Name State Visibility',
  Catalog: 'Creator Description Name State Visibility',
  Creation:
    'AgeRange Caption Cover Credits Creator Description Embargoes Name Picture PlayerCount ReleaseStatus State Visibility',
  CreationList: 'Creator Description Name State Visibility',
  Document: 'Creator Description Name State Visibility',
  Emoji: 'Codename Creator Kind Name State Visibility',
  Gallery: 'Creator Name Visibility',
  Group: 'NotificationPreferences CreatableReceipts',
  Kit: 'AccentColor Creator Description Name ProfilePicture State Version Visibility',
  Notebook: 'Creator Description Name Note State Visibility',
  Order: 'Creator State',
  Play: 'Directive Events State Turns Visibility',
  Player: 'AvailableActions Color Kind State',
  Post: 'State Title',
  Product: 'Creator Description Kind Name Price State Visibility',
  Reactables: 'Creator Description Name State Visibility',
  Role: 'Description Name Permissions State',
  Tag: 'Color Description Name Kind State Visibility',
  TagList: 'Creator Kind State Visibility',
  Task: 'Title Visibility',
  TaskList: 'Codename Cover Creator Description Name Picture State Visibility',
  TaskListColumn: 'Color Description Name Visibility',
  Variant: 'Creator Description Embargoes Name PlayerCount State Version Visibility',
  Wallet: 'Coins Creator Description Name State',
  '': 'ChatReceipt GroupListDescription LastPushNotification LibraryCreator MemberRole NotificationPreferences ProfilePicture RecentEmojis UnreadNotifications',
} as const

/** Nouns that form a key with `Create`. The heading ends in " Created". */
const CREATED =
  'Asset Catalog Chat Creation Document Emoji Gallery Group Kit Library Notebook Order Play Post Product Reactables Role Tag TagList Task TaskList TaskListColumn TaskMessage Variant Wallet'

/** Kinds that can be linked to tags and to tasks. */
const LINKED =
  'Asset Catalog CreationList Creation Document Emoji Gallery Kit Library Notebook Order Product Reactables Variant Wallet'
const LINK_TEXTS = {
  TagIdInserted: 'Linked To Tag',
  TagIdRemoved: 'Unlinked From Tag',
  TaskIdInserted: 'Attached To Task',
  TaskIdRemoved: 'Removed From Task',
} as const

/** Headings that aren't derived from their key. */
const CUSTOM = {
  CatalogProductInserted: 'Product Added To Catalog',
  CatalogProductRemoved: 'Product Removed From Catalog',
  ChatActive: 'Chat Unlocked',
  ChatMessageActive: 'Message Restored',
  ChatMessageCreated: 'Message Created',
  ChatMessageElement: 'Message Content Edited',
  ChatMessageInactive: 'Message Deleted',
  ChatMessageProgressStarted: 'Started Typing Message',
  ChatMessageProgressStopped: 'Stopped Typing Message',
  ChatMessageReactionInserted: 'Message Reacted To',
  ChatMessageReactionRemoved: 'Message Unreacted To',
  ChatMessageState: 'Message State Changed',
  ChatProgressStarted: 'Started Creating Chat',
  ChatProgressStopped: 'Stopped Creating Chat',
  CreationCoverColor: 'Experience Accent Color Changed',
  CreationListCreationIdList: 'Experience List Reordered',
  CreationProductInserted: 'Product Added To Creation',
  CreationProductRemoved: 'Product Removed From Creation',
  DocumentElement: 'Document Content Edited',
  GalleryAssetInserted: 'Asset Added To Gallery',
  GalleryAssetRemoved: 'Asset Removed From Gallery',
  GalleryState: 'Gallery Deleted',
  GroupInvitationReceived: 'Invited To Group',
  GroupListName: 'Group List Renamed',
  GroupPostReceipts: 'Group Post receipts Changed',
  KitCover: 'Kit Cover Picture Changed',
  KitCreateSchema: 'Kit Schema Created',
  KitCurrent: 'Kit Current Version Changed',
  LibraryCreationInserted: 'Experience Added To Library',
  LibraryCreationRemoved: 'Experience Removed From Library',
  MemberAccepted: 'New Member',
  MemberDeclined: 'Invitation Declined',
  MemberInvited: 'Invitation Sent',
  Notify: 'Notified',
  PlayerChosenAction: 'Player Action Chosen',
  PlayWatcher: 'Play Watchers Changed',
  PlayWatcherInserted: 'Play Watcher Joined',
  PlayWatcherRemoved: 'Play Watcher Left',
  PostActive: 'Post Restored',
  PostElement: 'Post Content Edited',
  PostInactive: 'Post Deleted',
  PostLinkedTagIdInserted: 'Linked Tag Attached To Post',
  PostLinkedTagIdRemoved: 'Linked Tag Removed From Post',
  PostProgressStarted: 'Post Typing Started',
  PostProgressStopped: 'Post Typing Stopped',
  PostReactionInserted: 'Post Reacted To',
  PostReactionRemoved: 'Post Unreacted To',
  PostTagIds: 'Post Tags Changed',
  ProfileCover: 'Cover Picture Changed',
  ProfileCoverColor: 'Accent Color Changed',
  ProfileDescription: 'Description Changed',
  ProfileLastSeen: '"Last Seen" Changed',
  ProfileLinks: 'Links Changed',
  ProfileListings: 'Listings Changed',
  ProfileName: 'Name Changed',
  ProfileOnline: 'Went Online',
  ProfileOffline: 'Went Offline',
  ProfileState: 'State Changed',
  ProfileStatus: '"Appear As" Changed',
  ProfileStatusMessage: 'Status Message Changed',
  ProfileVisibility: 'Visibility Changed',
  ReadNotification: 'Notification Read',
  TagActive: 'Tag Restored',
  TagImage: 'Tag Picture Changed',
  TagEntryChange: 'Tag Entry Changed',
  TagInactive: 'Tag Deleted',
  TagLinkPostInserted: 'Tag Attached To Post',
  TagLinkPostRemoved: 'Tag Removed From Post',
  TagLinkTaskInserted: 'Tag Attached To Task',
  TagLinkTaskRemoved: 'Tag Removed From Task',
  TaskAttachmentInserted: 'Attachment Added To Task',
  TaskAttachmentRemoved: 'Attachment Removed From Task',
  TaskChatProgressStarted: 'Started Typing Message In Task',
  TaskChatProgressStopped: 'Stopped Typing Message In Task',
  TaskElement: 'Task Description Changed',
  TaskLinkedTagIdInserted: 'Linked Tag Attached To Task',
  TaskLinkedTagIdRemoved: 'Linked Tag Removed From Task',
  TaskListCoverColor: 'Task List Accent Color Changed',
  TaskListLinkedTaskIdInserted: 'Linked Task Attached To Task List',
  TaskListLinkedTaskIdRemoved: 'Linked Task Removed From Task List',
  TaskListReceiptInserted: 'Task List Receipt Added',
  TaskListColumnOrder: 'Task Column Reordered',
  TaskListColumnState: 'Task Column Deleted',
  LinkedTaskIdInserted: 'Task Added To Task List',
  LinkedTaskIdRemoved: 'Task Removed From Task List',
  TaskMessageElement: 'Task Message Content Edited',
  TaskMessageReactionInserted: 'Task Message Reacted To',
  TaskMessageReactionRemoved: 'Task Message Unreacted To',
  TaskMessageState: 'Task Message Deleted',
  TasMessageTaskIdInserted: 'Task Message Attached To Task',
  TaskColumn: 'Task Moved To New Column',
  TaskState: 'Task Deleted',
  VariantCurrent: 'Variant Current Version Changed',
  NYI: 'Not Yet Implemented',
  TagListTagIdInserted: 'Tag List Linked To Tag',
  TagListTagIdRemoved: 'Tag List Unlinked From Tag',
  TaskListTagIdInserted: 'Task List Linked To Tag',
  TaskListTagIdRemoved: 'Task List Unlinked From Tag',
  TaskMessageTaskIdRemoved: 'Task Message Removed From Task',
} as const

type Keys<Table extends Record<string, string>> = {
  [Start in keyof Table & string]: `${Start}${Words<Table[Start]>}`
}[keyof Table & string]

export type HeadingKey =
  | Keys<typeof SAME_AS_KEY>
  | Keys<typeof CHANGED>
  | `${Words<typeof CREATED>}Create`
  | `${Words<typeof LINKED>}${keyof typeof LINK_TEXTS}`
  | keyof typeof CUSTOM

/** Returns the words of a key, with the names that the client uses for the entities. */
const wordsOfKey = (key: string) =>
  separateWords(key.replace(/^TaskListColumn/, 'TaskColumn').replace(/^Creation/, 'Experience'))

function* headings(): Generator<[string, string]> {
  for (const [start, ends] of Object.entries(SAME_AS_KEY))
    for (const end of ends.split(' ')) yield [start + end, wordsOfKey(start + end)]
  for (const [start, ends] of Object.entries(CHANGED))
    for (const end of ends.split(' ')) yield [start + end, `${wordsOfKey(start + end)} Changed`]
  for (const noun of CREATED.split(' ')) yield [`${noun}Create`, `${wordsOfKey(noun)} Created`]
  for (const noun of LINKED.split(' '))
    for (const [end, text] of Object.entries(LINK_TEXTS)) yield [noun + end, `${wordsOfKey(noun)} ${text}`]
  yield* Object.entries(CUSTOM)
}

export const EventHeading = Object.fromEntries(headings()) as Record<HeadingKey, string>
