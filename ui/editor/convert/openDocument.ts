import type { JSONContent } from '@tiptap/core'
import * as P from '#protocol'
import { NodeName } from '../model/names.ts'
import { DisplayContentConverter } from './displayContentConverter.ts'
import { unmaskLinks } from './linkTexts.ts'
import { repairForSchema } from './repairForSchema.ts'
import { assertIsRoot, TorvelTransformer } from './torvelTransformer.ts'

/**
 * Whether nothing of an element came through: an empty line has no `content`, one whose parts were all dropped an empty
 * one.
 */
const isLost = (nodes: JSONContent[]) =>
  nodes.every(({ type, content }) => type === NodeName.Paragraph && content?.length === 0)

function convertOrKeep(element: P.Display.Element): JSONContent[] {
  const nodes = TorvelTransformer.convertElement(element)
  const isNothing = !element.kind || element.kind.IsOfKind('Empty')
  return isNothing || !isLost(nodes) ? nodes : [{ type: NodeName.KeptElement, attrs: { element } }]
}

function openElement(root: P.Display.Element): JSONContent {
  assertIsRoot(root)
  return { type: 'doc', content: (root.kind.value as P.Display.Elements).values.flatMap(convertOrKeep) }
}

/** The document that shows a stored text. What it can't show is kept as one block, and saved as it came. */
export function openDocument(element: P.Display.Element | P.Look.Element | null | undefined): JSONContent | null {
  if (!element) return null
  const isMessage = element instanceof P.Display.Element
  return unmaskLinks(
    repairForSchema(isMessage ? openElement(element) : DisplayContentConverter.toJSONFromLook(element)),
  )
}
