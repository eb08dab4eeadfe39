import { Extension } from '@tiptap/core'
import { Fragment, type Node, type ResolvedPos, Slice } from '@tiptap/pm/model'
import { type EditorState, Plugin, TextSelection, type Transaction } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { findAddresses } from '../links.ts'
import { linesOf } from '../model/document.ts'
import { MarkName, NodeName } from '../model/names.ts'
import { createClipboardParser, createClipboardSerializer, normalizePastedHTML } from './pastedHTML.ts'

/**
 * Returns the marks of the surrounding text for pasted plain text. Omits a link if the pasted text contains an address,
 * which becomes a link of its own.
 */
function marksAt($context: ResolvedPos, text: string) {
  const marks = $context.marks()
  const link = marks.find(({ type }) => type.name === MarkName.Link)
  return link && findAddresses(text).length ? link.removeFromSet(marks) : marks
}

/** Converts each line of plain text to a paragraph, including empty lines. */
function readLines(text: string, $context: ResolvedPos) {
  const { schema } = $context.doc.type
  const marks = marksAt($context, text)
  const lines = text
    .split(/\r\n?|\n/)
    .map(line => schema.node(NodeName.Paragraph, null, line ? schema.text(line, marks) : undefined))
  return new Slice(Fragment.from(lines), 1, 1)
}

const isLongCode = (node: Node | null) => node?.type.name === NodeName.CodeBlock && node.textContent.includes('\n')
const isQuotedList = (node: Node | null) =>
  node?.type.name === NodeName.BlockQuote && node.firstChild?.type.name !== NodeName.Paragraph
/**
 * Joins pasted paragraphs at the start and end with the line at the caret, even if everything was selected when
 * copying. Several lines of code stay a block, since they would become one line within another. A list in a quote stays
 * in its quote.
 */
function joinLines({ content, openStart, openEnd }: Slice, { dragging }: EditorView) {
  const opened = (node: Node | null, depth: number) => {
    if (isLongCode(node) || isQuotedList(node)) return 0
    return node?.type.name === NodeName.Paragraph && !dragging ? 1 : depth
  }
  return new Slice(content, opened(content.firstChild, openStart), opened(content.lastChild, openEnd))
}

/**
 * Inserts content into a summary as one line, with spaces between the texts of its blocks. Pictures are added after the
 * toggle list.
 */
function writeIntoSummary(tr: Transaction, { content }: Slice) {
  const { schema } = tr.doc.type
  const line: Node[] = []
  const pictures: Node[] = []
  content.descendants(node => {
    if (node.text) line.push(schema.text(node.text.replaceAll('\n', ' '), node.marks))
    else if (node.isInline) line.push(node)
    else if (node.type.name === NodeName.MImage) pictures.push(node)
    else if (node.isTextblock && node.childCount && line.length) line.push(schema.text(' '))
    return !node.isInline
  })
  tr.replaceSelection(new Slice(Fragment.from(line), 0, 0))
  return tr.insert(tr.selection.$to.after(-1), pictures)
}

/**
 * Handles selected text that is dropped into a summary or code, which it would otherwise split. Returns null elsewhere.
 */
function dropText(view: EditorView, { clientX, clientY }: DragEvent, slice: Slice, isMoved: boolean) {
  const place = view.posAtCoords({ left: clientX, top: clientY })
  if (!place || !slice.openStart) return null
  const { tr } = view.state
  if (isMoved) tr.deleteSelection()
  const $place = tr.doc.resolve(tr.mapping.map(place.pos))
  const { name, spec } = $place.parent.type
  if (name === NodeName.DetailsSummary) return writeIntoSummary(tr.setSelection(new TextSelection($place)), slice)
  return spec.code ? tr.insertText(linesOf(slice.content), $place.pos) : null
}

/** Pastes a single line from a code editor as text, since Tiptap would create a code block for it. */
function pasteCodeInLine(view: EditorView, { clipboardData }: ClipboardEvent) {
  const text = clipboardData?.getData('vscode-editor-data') ? clipboardData.getData('text/plain') : ''
  return /^[^\r\n]+$/.test(text) && view.pasteText(text)
}

const isInCode = ({ schema, storedMarks, selection }: EditorState) =>
  Boolean(schema.marks[MarkName.Code]!.isInSet(storedMarks ?? selection.$from.marks()))

/** Converts content from other programs when it is pasted, so that the editor shows it as readers will see it. */
export const pastedText = Extension.create({
  name: 'pastedText',
  addProseMirrorPlugins() {
    return [
      new Plugin({
        props: {
          clipboardParser: createClipboardParser(this.editor.schema),
          clipboardSerializer: createClipboardSerializer(this.editor.schema),
          transformPastedHTML: normalizePastedHTML,
          transformPasted: joinLines,
          clipboardTextParser: readLines,
          handlePaste(view, event, slice) {
            const { state, dispatch } = view
            const isInSummary = state.selection.$from.parent.type.name === NodeName.DetailsSummary
            if (isInSummary) dispatch(writeIntoSummary(state.tr, slice).setMeta('uiEvent', 'paste').scrollIntoView())
            return isInSummary || pasteCodeInLine(view, event)
          },
          handleDrop(view, event, slice, isMoved) {
            const tr = dropText(view, event, slice, isMoved)
            if (tr) view.dispatch(tr.setMeta('uiEvent', 'drop'))
            return tr !== null
          },
        },
        /** Ends pasted inline code like typed inline code, so that the text after it isn't code. */
        appendTransaction(transactions, before, state) {
          const hasEntered = transactions.some(tr => tr.getMeta('paste')) && isInCode(state) && !isInCode(before)
          return hasEntered ? state.tr.removeStoredMark(state.schema.marks[MarkName.Code]!) : null
        },
      }),
    ]
  },
})
