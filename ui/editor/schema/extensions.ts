import { type AnyExtension, markInputRule } from '@tiptap/core'
import Code from '@tiptap/extension-code'
import { Details, DetailsContent, DetailsSummary } from '@tiptap/extension-details'
import Subscript from '@tiptap/extension-subscript'
import Superscript from '@tiptap/extension-superscript'
import StarterKit from '@tiptap/starter-kit'
import { MarkName } from '../model/names.ts'
import { UNSPACED } from '../model/unspaced.ts'
import { keptElement, mImage } from './blockNodes.ts'
import { formatSigns, withoutSigns } from './formatSigns.ts'
import { customEmoji, mention, standardEmoji, taggedGroup } from './inlineNodes.ts'
import { mLink } from './mLink.ts'
import { mSpoiler } from './mSpoiler.ts'
import { orderedList } from './orderedList.ts'
import { textStyles } from './textStyles.ts'

const styled = (name: string) => ({ HTMLAttributes: { class: `de-${name}` } })
/** What has a bar, a bullet or an arrow at its side has it where its text begins. */
const sided = { dir: 'auto' }

/** In "don`t", the sign is an apostrophe. */
const CODE = new RegExp(`(?<!(?![${UNSPACED}])[\\p{L}\\p{N}\`])\`([^\`]+)\`$`, 'u')

/** Inline code takes no format, but it can be a spoiler. */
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
    return (this.parent?.() ?? []).map(withoutSigns)
  },
})

/** The toolkit's own kinds of text, under our class names. */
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
  formatSigns,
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
    // A button that can be edited would leave its focus to the editor.
    element.contentEditable = 'false'
  },
})
export const detailsContent = DetailsContent.configure(styled('details-content'))
/** A summary is a line in which emojis and mentions can stand, too. */
export const detailsSummary = DetailsSummary.extend({ content: 'inline*' }).configure(styled('details-summary'))

/**
 * What a document can hold, without anything that needs a page. The order of the marks decides which of them a link or
 * inline code swallows when a text is saved.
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
  keptElement,
  mLink,
  mSpoiler,
]
