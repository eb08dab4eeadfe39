import { getHTMLFromFragment, getSchema } from '@tiptap/core'
import { Node, type Schema } from '@tiptap/pm/model'
import type * as P from '#protocol'
import { openDocument } from '#ui/editor/convert/openDocument.ts'
import { schemaExtensions } from '#ui/editor/schema/extensions.ts'

let schema: Schema | undefined

/** The rich text of a box as the editor would show it. */
export function computeHTML(root: P.Look.Element) {
  schema ??= getSchema(schemaExtensions)
  const html = getHTMLFromFragment(Node.fromJSON(schema, openDocument(root)).content, schema)
  // The editor shows blank lines, also the one behind a last line feed, which HTML leaves out, and every blank.
  const shown = html
    .replaceAll(/(<(p|h\d|summary|code)\b[^>]*>)(?=<\/\2>)/g, '$1<br>')
    .replaceAll('\n</code></pre>', '\n\n</code></pre>')
  return /\t| {2}/.test(shown) ? `<div style="white-space: pre-wrap">${shown}</div>` : shown
}
