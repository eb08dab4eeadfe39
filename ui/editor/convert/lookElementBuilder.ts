import * as P from '#protocol'
import { cssToLookColor } from '#ui/kit/color/look/lookColor.ts'
import { headingFontSize } from '../model/headings.ts'

type LookElement = P.Look.Element
const { Element, Elements } = P.Look
const { TorvelString, TorvelUint16 } = P.TorvelRuntime

const wrapper =
  (factory: (children: P.Look.Elements) => LookElement) =>
  (children: LookElement[] = []) =>
    factory(new Elements(children))
const string =
  (factory: (text: InstanceType<typeof TorvelString>) => LookElement) =>
  (text: string): LookElement =>
    factory(new TorvelString(text))
const colored =
  (factory: (elements: P.Look.ColorElements) => LookElement) =>
  (color: string, children: LookElement[] = []): LookElement =>
    factory(new P.Look.ColorElements(cssToLookColor(color), new Elements(children)))

/** Builds the elements of a box's text in the format in which looks are stored. */
export const LookElementBuilder = {
  createBlock: wrapper(Element.Block),
  createBlockQuotes: wrapper(Element.BlockQuotes),
  createBold: wrapper(Element.Bold),
  createItalic: wrapper(Element.Italic),
  createOrderedList: wrapper(Element.OrderedList),
  createSpoiler: wrapper(Element.Spoiler),
  createStrikethrough: wrapper(Element.Strikethrough),
  createSubscript: wrapper(Element.Subscript),
  createSuperscript: wrapper(Element.Superscript),
  createUnderline: wrapper(Element.Underline),
  createUnorderedList: wrapper(Element.UnorderedList),

  createText: string(Element.Text),
  createCodeBlock: string(Element.CodeBlock),
  createInlineCode: string(Element.InlineCode),

  createBackgroundColor: colored(Element.BackgroundColor),
  createFontColor: colored(Element.FontColor),
  createFont: (name: string, children: LookElement[] = []) =>
    Element.Font(new P.Look.Font(new P.Look.FontName(name), new Elements(children))),
  createHeading: (children: LookElement[], level?: number) =>
    Element.FontSize(
      new P.Look.FontSize(P.Look.Unit.Pixel(new TorvelUint16(headingFontSize(level))), new Elements(children)),
    ),
  createDetails: (summary: LookElement[], content: LookElement[]) =>
    Element.Details(new P.Look.Details(new Elements(summary), new Elements(content))),
  createEmoji: (id: number) => Element.Emoji(new P.Look.EmojiId(id)),
}
