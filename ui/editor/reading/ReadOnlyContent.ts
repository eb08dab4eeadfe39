import type { JSONContent } from '@tiptap/core'
import { type FunctionalComponent, h, type VNodeChild } from 'vue'
import { NodeName } from '../model/names.ts'

type Draw = (node: JSONContent) => VNodeChild

const within =
  (tag: string, className?: string): Draw =>
  node =>
    h(tag, { class: className }, drawAll(node.content))

/** Marks wrap the text from the last to the first, as the editor nests them. */
const drawText: Draw = ({ text }) => text

const NODES: Record<string, Draw> = {
  [NodeName.Paragraph]: node => h('p', node.content?.length ? drawAll(node.content) : h('br')),
  [NodeName.BlockQuote]: within('blockquote', 'de-blockquote'),
  [NodeName.Text]: drawText,
}
const draw: Draw = node => (NODES[node.type ?? ''] ?? within('div'))(node)
const drawAll = (content: JSONContent[] = []) => content.map(draw)

/**
 * Draws a document as the editor would, for the many messages that are only read: an editor for each of them would
 * cost too much.
 */
export const ReadOnlyContent: FunctionalComponent<{ doc: JSONContent }> = ({ doc }) =>
  h('div', { class: 'tiptap ProseMirror' }, drawAll(doc.content))
ReadOnlyContent.props = ['doc']
