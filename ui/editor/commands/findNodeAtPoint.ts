import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { getSelectionRect } from './selectionRect.ts'

export interface BlockTarget {
  resultElement: Element | null
  resultNode: Node | null
  /** Document position at the start of the content of `resultNode`, or of the node itself if it has no content. */
  pos: number | null
}

/** Returns the block at a point, or the closest one next to it in the given direction. */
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

/**
 * Returns the block at a point or to the right of it. In a block that contains others, returns the one at that height.
 */
export function findLineAtPoint(editor: Editor, x: number, y: number): BlockTarget {
  const block = findNodeAtPoint(editor, x, y)
  const { doc } = editor.state
  const edge = block.resultElement?.getBoundingClientRect().right
  const place = edge === undefined ? null : editor.view.posAtCoords({ left: edge - 1, top: y })
  if (!place) return block
  // A picture either reaches the right edge, or ends before it.
  for (const pos of [place.inside, place.pos - 1]) {
    const node = pos < 0 ? null : doc.nodeAt(pos)
    if (node?.isBlock && node.isAtom) return { ...block, resultNode: node, pos }
  }
  const $line = doc.resolve(place.pos)
  return $line.parent.isTextblock ? { ...block, resultNode: $line.parent, pos: $line.start() } : block
}

/** Returns the element of the block that contains the caret. */
export function elementAtCaret(editor: Editor) {
  const { left, top } = getSelectionRect(editor).getBoundingClientRect()
  return findNodeAtPoint(editor, left, top).resultElement ?? editor.view.dom
}

/**
 * Returns the topmost element at a point: inside the editor's root, or outside of it, any element above the page
 * itself.
 */
function topmostElement(root: Element, x: number, y: number) {
  const elements = document.elementsFromPoint(x, y)
  const end = elements.indexOf(root)
  const [top] = elements.slice(0, end)
  return top?.closest('[data-node-view-wrapper]') ?? top
}

/** Returns the block at a position, or for a position within a text, the block that contains the text. */
function blockAt({ state: { doc }, view }: Editor, element: Element, pos: number) {
  const $pos = doc.resolve(pos)
  if ($pos.parent.isTextblock) return { resultNode: $pos.parent, pos: $pos.start() }
  const isLeaf = view.nodeDOM(pos) === element
  return { resultNode: (isLeaf ? null : doc.nodeAt(Math.max(pos - 1, 0))) ?? doc.nodeAt(pos), pos }
}
