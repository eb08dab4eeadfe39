import { getHTMLFromFragment, getSchema } from '@tiptap/core'
import { Node, type Schema } from '@tiptap/pm/model'
import type * as P from '#protocol'
import { openDocument } from '#ui/editor/convert/openDocument.ts'
import { schemaExtensions } from '#ui/editor/schema/extensions.ts'

let schema: Schema | undefined

/** Returns the rich text of a box as HTML that looks like in the text editor. */
export function computeHTML(root: P.Look.Element) {
  schema ??= getSchema(schemaExtensions)
  const html = getHTMLFromFragment(Node.fromJSON(schema, openDocument(root)).content, schema)
  // The editor shows empty lines, a line feed at the end of code, and consecutive spaces, all of which HTML omits.
  const shown = html
    .replaceAll(/(<(p|h\d|summary|code)\b[^>]*>)(?=<\/\2>)/g, '$1<br>')
    .replaceAll('\n</code></pre>', '\n\n</code></pre>')
  return /\t| {2}/.test(shown) ? `<div style="white-space: pre-wrap">${shown}</div>` : shown
}
