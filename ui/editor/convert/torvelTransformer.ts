import type { JSONContent } from '@tiptap/core'
import type * as P from '#protocol'
import { LocatedError } from '#client/util/errors.ts'
import { ColorUtil } from '#ui/kit/base/colorUtil.ts'
import { JSONContentBuilder as build } from '../model/jsonContentBuilder.ts'
import { GROUP_TYPE_ID, PROFILE_TYPE_ID } from '../model/names.ts'
import { pendingFileOf } from './pendingUploads.ts'
import { sharedConverters } from './sharedConverters.ts'

type Kind = P.Display.ElementKind
type Converters = Parameters<typeof P.Display.ElementKind.prototype.Match<JSONContent | JSONContent[] | null>>[0]

const nothing = () => null

function convertMention({ entityId, typeId }: P.Display.Mention) {
  if (!entityId) return null
  if (typeId?.value === GROUP_TYPE_ID) return build.createTaggedGroup(entityId)
  return typeId?.value === PROFILE_TYPE_ID ? build.createMention(entityId) : null
}

const ELEMENTS: Converters = {
  ...sharedConverters<P.Display.Element>(elements => convertChildren(elements)),
  FontSize: ({ size, elements }) => build.applyFontSize(convertChildren(elements.values), size.value),
  Color: ({ color, elements }) => build.applyColor(convertChildren(elements.values), ColorUtil.toRGB(color)),
  Background: ({ color, elements }) => build.applyBackgroundColor(convertChildren(elements.values), color),
  Emoji: emoji =>
    emoji.Match({ Custom: id => build.createCustomEmoji(id), Standard: text => build.createStandardEmoji(text.value) }),
  Image: ({ source }) =>
    source?.Match({
      Asset: uuid => build.createImage({ uuid: uuid.value }),
      Url: url => build.createImage({ customSource: url.value }),
    }) ?? null,
  Mention: convertMention,

  Attachments: nothing,
  DisplayId: nothing,
  Empty: nothing,
  Root: nothing,
  Table: nothing,
  Url: nothing,
}

function convertElement(element: P.Display.Element): JSONContent[] {
  const file = pendingFileOf(element)
  const result = file ? build.createImage({ file }) : element.kind?.Match(ELEMENTS)
  return result ? [result].flat() : []
}
const convertChildren = (elements: P.Display.Element[]) => elements.flatMap(convertElement)

export function assertIsRoot(element: P.Display.Element): asserts element is P.Display.Element & { kind: Kind } {
  if (!element.kind?.IsOfKind('Root'))
    throw new LocatedError('TorvelTransformer/assertIsRoot', 'Passed element is not a root element.')
}

/**
 * Converts a stored text to the editor's document. Elements without a counterpart are dropped; `openDocument` keeps
 * them.
 */
export const TorvelTransformer = {
  assertIsRoot,
  convertElement,
  convertChildren,
  toJSONContent(root: P.Display.Element): JSONContent {
    assertIsRoot(root)
    return { type: 'doc', content: convertChildren((root.kind.value as P.Display.Elements).values) }
  },
}
