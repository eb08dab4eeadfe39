import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { getSelectionRect } from './selectionRect.ts'

export interface BlockTarget {
  resultElement: Element | null
  resultNode: Node | null
  /** In the document: where the content of `resultNode` begins, or where a node without content stands. */
  pos: number | null
}

/** What stands at a point, or beside it in the given direction. */
export function findNodeAtPoint(
  editor: Editor,
  x: number,
  y: number,
  direction: 'right' | 'left' = 'right',
): BlockTarget {
  const step = direction === 'right' ? 1 : -1
  let found: BlockTarget = { resultElement: null, resultNode: null, pos: null }
  for (let at = x; at > 0 && at < window.innerWidth; at += step) {
    const element = topmostElement(editor.view.dom, at, y)
    if (!element) continue
    const pos = editor.view.posAtDOM(element, 0)
    found = { resultElement: element, resultNode: null, pos }
    if (pos >= 0) return { resultElement: element, ...blockAt(editor, element, pos) }
  }
  return found
}

/** The same, but of a block that holds others the one at that height. */
export function findLineAtPoint(editor: Editor, x: number, y: number): BlockTarget {
  const block = findNodeAtPoint(editor, x, y)
  const { doc } = editor.state
  const edge = block.resultElement?.getBoundingClientRect().right
  const place = edge === undefined ? null : editor.view.posAtCoords({ left: edge - 1, top: y })
  if (!place) return block
  // A picture reaches the edge, or ends before it.
  for (const pos of [place.inside, place.pos - 1]) {
    const node = pos < 0 ? null : doc.nodeAt(pos)
    if (node?.isBlock && node.isAtom) return { ...block, resultNode: node, pos }
  }
  const $line = doc.resolve(place.pos)
  return $line.parent.isTextblock ? { ...block, resultNode: $line.parent, pos: $line.start() } : block
}

/** The block in which is typed. */
export function elementAtCaret(editor: Editor) {
  const { left, top } = getSelectionRect(editor).getBoundingClientRect()
  return findNodeAtPoint(editor, left, top).resultElement ?? editor.view.dom
}

/** Inside the editor's root, or, beside it, above the page itself. */
function topmostElement(root: Element, x: number, y: number) {
  const elements = document.elementsFromPoint(x, y)
  const end = elements.indexOf(root)
  const [top] = elements.slice(0, end)
  return top?.closest('[data-node-view-wrapper]') ?? top
}

/** A point within a line finds the block that holds the line. */
function blockAt({ state: { doc }, view }: Editor, element: Element, pos: number) {
  const $pos = doc.resolve(pos)
  if ($pos.parent.isTextblock) return { resultNode: $pos.parent, pos: $pos.start() }
  const isLeaf = view.nodeDOM(pos) === element
  return { resultNode: (isLeaf ? null : doc.nodeAt(Math.max(pos - 1, 0))) ?? doc.nodeAt(pos), pos }
}
