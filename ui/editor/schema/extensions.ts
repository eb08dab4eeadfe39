import { type AnyExtension, markInputRule } from '@tiptap/core'
import Code from '@tiptap/extension-code'
import { Details, DetailsContent, DetailsSummary } from '@tiptap/extension-details'
import Subscript from '@tiptap/extension-subscript'
import Superscript from '@tiptap/extension-superscript'
import StarterKit from '@tiptap/starter-kit'
import { MarkName } from '../model/names.ts'
import { mImage, unsupportedElement } from './blockNodes.ts'
import { customEmoji, mention, standardEmoji, taggedGroup } from './inlineNodes.ts'
import { markdownShortcuts, OPENING_BACKTICK, withoutDelimiterRules } from './markdownShortcuts.ts'
import { mLink } from './mLink.ts'
import { mSpoiler } from './mSpoiler.ts'
import { orderedList } from './orderedList.ts'
import { textStyles } from './textStyles.ts'

const styled = (name: string) => ({ HTMLAttributes: { class: `de-${name}` } })
/** Puts the bar, bullet or arrow of a block on the side where its text starts. */
const sided = { dir: 'auto' }

/** Matches text between backticks. */
const CODE = new RegExp(`${OPENING_BACKTICK}([^\`]+)\`$`, 'u')

/** Inline code, which can be a spoiler, but can't have any other format. */
const code = Code.extend({
  excludes: Object.values(MarkName)
    .filter(name => name !== MarkName.MSpoiler)
    .join(' '),
  addInputRules() {
    return [markInputRule({ find: CODE, type: this.type })]
  },
}).configure(styled('code'))

const starterKit = StarterKit.extend({
  addExtensions() {
    return (this.parent?.() ?? []).map(withoutDelimiterRules)
  },
})

/** Tiptap's own extensions, with our class names. */
export const stockExtensions: AnyExtension[] = [
  starterKit.configure({
    blockquote: { HTMLAttributes: { ...sided, class: 'de-blockquote' } },
    listItem: { HTMLAttributes: sided },
    bulletList: styled('unordered-list'),
    codeBlock: { ...styled('code-block'), enableTabIndentation: true, tabSize: 2 },
    code: false,
    link: false,
    hardBreak: false,
    horizontalRule: false,
    orderedList: false,
    trailingNode: false,
  }),
  code,
  markdownShortcuts,
  orderedList.configure(styled('ordered-list')),
  ...textStyles,
  Subscript,
  Superscript,
]
export const details = Details.configure({
  persist: false,
  HTMLAttributes: { ...sided, class: 'de-details' },
  renderToggleButton({ element, isOpen }) {
    element.ariaLabel = isOpen ? 'Collapse details content' : 'Expand details content'
    // An editable button would lose its focus to the editor.
    element.contentEditable = 'false'
  },
})
export const detailsContent = DetailsContent.configure(styled('details-content'))
/** The summary of a toggle list: a line that can also contain emojis and mentions. */
export const detailsSummary = DetailsSummary.extend({ content: 'inline*' }).configure(styled('details-summary'))

/**
 * The schema of a document, without the views of the editor. The order of the marks decides which of them a link or
 * inline code drops when a text is saved.
 */
export const schemaExtensions: AnyExtension[] = [
  ...stockExtensions,
  details,
  detailsContent,
  detailsSummary,
  customEmoji,
  standardEmoji,
  taggedGroup,
  mention,
  mImage,
  unsupportedElement,
  mLink,
  mSpoiler,
]
