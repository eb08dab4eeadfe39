import * as P from '#protocol'

/** Items in the list of slash commands, the block menu and the toolbar's block selector. */
export enum BlockIdentifier {
  Blockquote = 0,
  BulletedList = 1,
  CodeBlock = 2,
  Details = 3,
  Emoji = 4,
  Gif = 5,
  HeadingOne = 6,
  HeadingTwo = 7,
  HeadingThree = 8,
  Image = 9,
  NumberedList = 10,
  Text = 11,
}

export enum NodeName {
  BlockQuote = 'blockquote',
  BulletList = 'bulletList',
  CodeBlock = 'codeBlock',
  Details = 'details',
  DetailsContent = 'detailsContent',
  DetailsSummary = 'detailsSummary',
  Heading = 'heading',
  ListItem = 'listItem',
  OrderedList = 'orderedList',
  Paragraph = 'paragraph',
  Text = 'text',
  BlockPlaceholder = 'blockPlaceholder',
  CustomEmoji = 'customEmoji',
  Link = 'mLink',
  Mention = 'mention',
  StandardEmoji = 'standardEmoji',
  TaggedGroup = 'taggedGroup',
  TaggedPost = 'taggedPost',
  MImage = 'mImage',
  /** A part of a message that the editor doesn't support. It is shown as one block and saved unchanged. */
  UnsupportedElement = 'unsupportedElement',
}

export enum MarkName {
  Bold = 'bold',
  Code = 'code',
  Italic = 'italic',
  Strike = 'strike',
  Subscript = 'subscript',
  Superscript = 'superscript',
  /** Has the attributes `color`, `backgroundColor` and `fontFamily`. */
  TextStyle = 'textStyle',
  Underline = 'underline',
  Link = 'mLink',
  MSpoiler = 'mSpoiler',
}

/** Places where a formatting toolbar is shown. */
export enum InlineMenuMode {
  Bubble = 0,
  Chat = 1,
  Fixed = 2,
  Post = 3,
}

/** Nodes that count as content although they have no text. `isDocEmpty` also counts mentions. */
export const CONTENT_NODE_NAMES = [
  NodeName.CustomEmoji,
  NodeName.StandardEmoji,
  NodeName.TaggedGroup,
  NodeName.TaggedPost,
  NodeName.MImage,
] as const

/** Type IDs, which tell whether a mention refers to a profile or a group. */
export const PROFILE_TYPE_ID = new P.Account.Profile().Id()
export const GROUP_TYPE_ID = new P.Group.Group().Id()
