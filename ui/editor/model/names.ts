import * as P from '#protocol'

/** What slash commands, the block menu and the toolbar's block selector offer. */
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
  /** A part of a message that the editor can't edit: it stands there as one block and is saved as it came. */
  KeptElement = 'keptElement',
}

export enum MarkName {
  Bold = 'bold',
  Code = 'code',
  Italic = 'italic',
  Strike = 'strike',
  Subscript = 'subscript',
  Superscript = 'superscript',
  /** Carries `color`, `backgroundColor` and `fontFamily`. */
  TextStyle = 'textStyle',
  Underline = 'underline',
  Link = 'mLink',
  MSpoiler = 'mSpoiler',
}

/** Where a formatting toolbar stands. */
export enum InlineMenuMode {
  Bubble = 0,
  Chat = 1,
  Fixed = 2,
  Post = 3,
}

/** Content without text. A mention counts besides: see `isDocEmpty`. */
export const CONTENT_NODE_NAMES = [
  NodeName.CustomEmoji,
  NodeName.StandardEmoji,
  NodeName.TaggedGroup,
  NodeName.TaggedPost,
  NodeName.MImage,
] as const

/** Tell in a mention what is mentioned. */
export const PROFILE_TYPE_ID = new P.Account.Profile().Id()
export const GROUP_TYPE_ID = new P.Group.Group().Id()
