import type { JSONContent } from '@tiptap/core'
import * as P from '#protocol'
import { NodeName } from '../model/names.ts'
import { DisplayContentConverter } from './displayContentConverter.ts'
import { correctMisleadingLinks } from './linkTexts.ts'
import { repairForSchema } from './repairForSchema.ts'
import { assertIsRoot, TorvelTransformer } from './torvelTransformer.ts'

/**
 * Whether the conversion dropped everything in an element. An empty line has no `content`, and a line whose parts were
 * all dropped has an empty array.
 */
const isLost = (nodes: JSONContent[]) =>
  nodes.every(({ type, content }) => type === NodeName.Paragraph && content?.length === 0)

function convertOrKeep(element: P.Display.Element): JSONContent[] {
  const nodes = TorvelTransformer.convertElement(element)
  const isNothing = !element.kind || element.kind.IsOfKind('Empty')
  return isNothing || !isLost(nodes) ? nodes : [{ type: NodeName.UnsupportedElement, attrs: { element } }]
}

function openElement(root: P.Display.Element): JSONContent {
  assertIsRoot(root)
  return { type: 'doc', content: (root.kind.value as P.Display.Elements).values.flatMap(convertOrKeep) }
}

/**
 * Returns the editor's document for a stored text. Each unsupported element becomes a block that is saved unchanged.
 */
export function openDocument(element: P.Display.Element | P.Look.Element | null | undefined): JSONContent | null {
  if (!element) return null
  const isMessage = element instanceof P.Display.Element
  return correctMisleadingLinks(
    repairForSchema(isMessage ? openElement(element) : DisplayContentConverter.toJSONFromLook(element)),
  )
}
