import type { JSONContent } from '@tiptap/core'
import * as P from '#protocol'
import { DisplayContentConverter } from './displayContentConverter.ts'

/**
 * Makes any converted document one that the editor's schema accepts: no empty texts, one `textStyle` mark in place of
 * several, nested lists inside the item before them, no colours that can't be read. Opening must never lose text.
 */
export function repairForSchema(doc: JSONContent): JSONContent {
  // TODO(converter): the rules above. Plain text needs none of them.
  return doc
}

/** The document that shows a stored text. What it can't show is kept as one block, and saved as it came. */
export function openDocument(element: P.Display.Element | P.Look.Element | null | undefined): JSONContent | null {
  if (!element) return null
  const { toJSON, toJSONFromLook } = DisplayContentConverter
  return repairForSchema(element instanceof P.Display.Element ? toJSON(element) : toJSONFromLook(element))
}
