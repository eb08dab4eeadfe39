import type { JSONContent } from '@tiptap/core'
import { JSONContentBuilder as build } from '../model/jsonContentBuilder.ts'

interface Elements<E> {
  values: E[]
}
interface Text {
  value: string
}

/** Returns converters to the editor's nodes for the kinds of element that messages and looks have in common. */
export function sharedConverters<E>(convertChildren: (elements: E[]) => JSONContent[]) {
  const mark = (apply: (content: JSONContent[]) => JSONContent[]) => (children: Elements<E>) =>
    apply(convertChildren(children.values))
  return {
    Block: ({ values }: Elements<E>) => build.createParagraph(values.length ? convertChildren(values) : undefined),
    BlockQuotes: ({ values }: Elements<E>) => build.createBlockQuote(convertChildren(values)),
    OrderedList: ({ values }: Elements<E>) => build.createOrderedList(convertChildren(values)),
    UnorderedList: ({ values }: Elements<E>) => build.createUnorderedList(convertChildren(values)),
    CodeBlock: (text: Text) => build.createCodeBlock(text.value),
    Details: ({ summary, content }: Record<'summary' | 'content', Elements<E>>) =>
      build.createDetails(convertChildren(summary.values), convertChildren(content.values)),

    Bold: mark(build.applyBold),
    Italic: mark(build.applyItalics),
    Strikethrough: mark(build.applyStrikethrough),
    Subscript: mark(build.applySubscript),
    Superscript: mark(build.applySuperscript),
    Underline: mark(build.applyUnderline),
    Spoiler: mark(build.applySpoiler),
    Font: ({ fontName, elements }: { fontName: Text; elements: Elements<E> }) =>
      build.applyFont(convertChildren(elements.values), fontName.value),

    Text: (text: Text) => build.createText(text.value),
    InlineCode: (text: Text) => build.createInlineCode(text.value),
    Link: ({ url, title }: Record<'url' | 'title', Text>) => build.createLink(title.value, url.value),
  }
}
