import type { JSONContent } from '@tiptap/core'
import * as P from '#protocol'
import { LocatedError } from '#client/util/errors.ts'
import { ColorUtil } from '#ui/kit/base/colorUtil.ts'
import { JSONContentBuilder as build } from '../model/jsonContentBuilder.ts'
import { sharedConverters } from './sharedConverters.ts'

type LookElement = P.Look.Element
type Converters = Parameters<typeof P.Look.Element.prototype.Match<JSONContent | JSONContent[] | null>>[0]

const nothing = () => null
/** Removes the opacity, which the editor doesn't support. Its backgrounds are always translucent. */
const solid = ({ red, green, blue }: P.Look.Color) =>
  new P.Rgb.Color(new P.Rgb.Red(red.value), new P.Rgb.Green(green.value), new P.Rgb.Blue(blue.value))

const ELEMENTS: Converters = {
  ...sharedConverters<LookElement>(elements => convertChildren(elements)),
  FontSize: ({ size, elements }) => build.applyFontSize(convertChildren(elements.values), size.value.value),
  FontColor: ({ color, elements }) => build.applyColor(convertChildren(elements.values), ColorUtil.toRGB(solid(color))),
  BackgroundColor: ({ color, elements }) => build.applyBackgroundColor(convertChildren(elements.values), solid(color)),
  Emoji: id => build.createCustomEmoji(id),

  Display: nothing,
  EventHandlers: nothing,
  Filter: nothing,
  Path: nothing,
}

function convertElement(element: LookElement): JSONContent[] {
  const result = element.Match(ELEMENTS)
  return result ? [result].flat() : []
}
const convertChildren = (elements: LookElement[]) => elements.flatMap(convertElement)

function assertIsRoot(element: LookElement) {
  if (!element.IsOfKind('Display'))
    throw new LocatedError('TorvelTransformer/assertIsRoot', 'Passed element is not a root (display) element.')
}

/** Converts the text of a box in a look to the editor's document. Elements without a counterpart are dropped. */
export const LookTorvelTransformer = {
  assertIsRoot,
  convertElement,
  convertChildren,
  toJSONContent(display: LookElement): JSONContent {
    assertIsRoot(display)
    return { type: 'doc', content: convertChildren((display.value as P.Look.Display).elements?.values ?? []) }
  },
}
