import * as P from '#protocol'
import { type AnyId, idValue } from '#client/util/ids.ts'
import { ColorUtil } from '#ui/kit/base/colorUtil.ts'
import { headingFontSize } from '../model/headings.ts'
import { GROUP_TYPE_ID, PROFILE_TYPE_ID } from '../model/names.ts'

type Element = P.Display.Element
const { ElementKind } = P.Display
const { TorvelString, TorvelUint16 } = P.TorvelRuntime

const element = (kind: P.Display.ElementKind) => new P.Display.Element({ kind })
const elements = (children: Element[] = []) => new P.Display.Elements(children)
const createElementKind = (factory: (children: P.Display.Elements) => P.Display.ElementKind, children?: Element[]) =>
  element(factory(elements(children)))
const wrapper = (factory: (children: P.Display.Elements) => P.Display.ElementKind) => (children?: Element[]) =>
  createElementKind(factory, children)
const string =
  (factory: (text: InstanceType<typeof TorvelString>) => P.Display.ElementKind) =>
  (text: string): Element =>
    element(factory(new TorvelString(text)))
const colored =
  (factory: (color: P.Display.Color) => P.Display.ElementKind) =>
  (color: string, children?: Element[]): Element =>
    element(factory(new P.Display.Color(ColorUtil.toColor(color), elements(children))))

const createImage = (source: P.Display.ImageSource) => element(ElementKind.Image(new P.Display.Image({ source })))
const createTaggedEntity = (typeId: number, entityId: AnyId, logId?: AnyId) =>
  element(
    ElementKind.Mention(
      new P.Display.Mention({
        typeId: new P.Torvel.TypeId(typeId),
        entityId: new P.Data.ValueId(idValue(entityId)),
        logId: logId === undefined ? undefined : new P.Data.ValueId(idValue(logId)),
      }),
    ),
  )

/** Builds the elements of rich text in the format in which it is sent and stored. */
export const DisplayElementBuilder = {
  createElementKind,
  createRoot: wrapper(ElementKind.Root),
  createBlock: wrapper(ElementKind.Block),
  createBlockQuotes: wrapper(ElementKind.BlockQuotes),
  createBold: wrapper(ElementKind.Bold),
  createItalic: wrapper(ElementKind.Italic),
  createOrderedList: wrapper(ElementKind.OrderedList),
  createSpoiler: wrapper(ElementKind.Spoiler),
  createStrikethrough: wrapper(ElementKind.Strikethrough),
  createSubscript: wrapper(ElementKind.Subscript),
  createSuperscript: wrapper(ElementKind.Superscript),
  createUnderline: wrapper(ElementKind.Underline),
  createUnorderedList: wrapper(ElementKind.UnorderedList),

  createText: string(ElementKind.Text),
  createCodeBlock: string(ElementKind.CodeBlock),
  createInlineCode: string(ElementKind.InlineCode),

  createColor: colored(ElementKind.Color),
  createBackgroundColor: colored(ElementKind.Background),
  createFont: (name: string, children?: Element[]) =>
    element(ElementKind.Font(new P.Display.Font(new P.Display.FontName(name), elements(children)))),
  createHeading: (children: Element[], level?: number) =>
    element(ElementKind.FontSize(new P.Display.FontSize(new TorvelUint16(headingFontSize(level)), elements(children)))),
  createDetails: (summary: Element[], content: Element[]) =>
    element(ElementKind.Details(new P.Display.Details(elements(summary), elements(content)))),

  createLink: (url: string, title = url) =>
    element(ElementKind.Link(new P.Display.Link(new P.Display.Url(url), new P.Display.Title(title)))),
  createImage: (url: string) => createImage(P.Display.ImageSource.Url(new P.Display.Url(url))),
  createUploadedImage: (uuid: string | P.Common.Uuid) =>
    createImage(P.Display.ImageSource.Asset(typeof uuid === 'string' ? new P.Common.Uuid(uuid) : uuid)),
  createCustomEmoji: (id: number) => element(ElementKind.Emoji(P.Display.Emoji.Custom(new P.Data.ValueId(id)))),
  createStandardEmoji: (text: string) => element(ElementKind.Emoji(P.Display.Emoji.Standard(new TorvelString(text)))),
  createTaggedEntity,
  createMention: (accountId: AnyId) => createTaggedEntity(PROFILE_TYPE_ID, accountId),
  createTaggedGroup: (groupId: AnyId) => createTaggedEntity(GROUP_TYPE_ID, groupId),
}
