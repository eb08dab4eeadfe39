import type { Editor } from '@tiptap/core'
import type { TextKey, TextKeyIn } from '#ui/kit/i18n/i18n.ts'
import { MarkName, NodeName } from '../model/names.ts'

interface FormatData {
  name: NodeName | MarkName
  icon: string
  titleKey: TextKey
  /** Toggles the format. With the commands of `editor.can()`, returns whether that is possible. */
  run(commands: Editor['commands']): boolean
}
const mark = (name: MarkName, icon: string, text: TextKeyIn<'modules.textEditor.inline', '.name'>): FormatData => ({
  name,
  icon,
  titleKey: `modules.textEditor.inline.${text}.name`,
  run: commands => commands.toggleMark(name),
})

/** Formats that toolbars can toggle. The state of each is `canToggleBold`, `isBold`, `toggleBold` and so on. */
export const FORMATS = {
  Bold: mark(MarkName.Bold, 'bold', 'bold'),
  Italic: mark(MarkName.Italic, 'italic', 'italic'),
  Underline: mark(MarkName.Underline, 'underline', 'underline'),
  Strike: mark(MarkName.Strike, 'strikethrough', 'strikethrough'),
  Blockquote: {
    name: NodeName.BlockQuote,
    icon: 'quote-left',
    titleKey: 'modules.textEditor.inline.blockquote.name',
    run: commands => commands.toggleBlockquote(),
  },
  InlineCode: mark(MarkName.Code, 'code', 'inlineCode'),
  /** Only wraps blocks, and never unwraps them. */
  Details: {
    name: NodeName.Details,
    icon: 'list-tree',
    titleKey: 'modules.textEditor.block.details.name',
    run: commands => commands.setDetails(),
  },
  Spoiler: mark(MarkName.MSpoiler, 'diamond-exclamation', 'spoiler'),
  Subscript: mark(MarkName.Subscript, 'subscript', 'subscript'),
  Superscript: mark(MarkName.Superscript, 'superscript', 'superscript'),
} satisfies Record<string, FormatData>
export type Format = keyof typeof FORMATS

/** Groups in which toolbars show the formats. */
export const STYLES: Format[] = ['Bold', 'Italic', 'Underline', 'Strike']
export const WRAPPERS: Format[] = ['Blockquote', 'InlineCode', 'Details', 'Spoiler']
export const SCRIPTS: Format[] = ['Subscript', 'Superscript']
