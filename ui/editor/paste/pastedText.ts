import { Extension } from '@tiptap/core'
import { Fragment, type Node, type ResolvedPos, Slice } from '@tiptap/pm/model'
import { type EditorState, Plugin, TextSelection, type Transaction } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { findAddresses } from '../links.ts'
import { linesOf } from '../model/document.ts'
import { MarkName, NodeName } from '../model/names.ts'
import { mendPastedHTML, parserOfPasted, serializerOfCopied } from './pastedHTML.ts'

/** What is pasted looks like the text around it. Within a link, an address still leads to its own place. */
function marksAt($context: ResolvedPos, text: string) {
  const marks = $context.marks()
  const link = marks.find(({ type }) => type.name === MarkName.Link)
  return link && findAddresses(text).length ? link.removeFromSet(marks) : marks
}

/** Every line is a paragraph, an empty one too. */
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
 * What begins or ends with a paragraph goes on in the line where it is pasted, also when everything was selected.
 * Several lines of code stay a block: within another line, they could not be told apart. A list would leave its quote.
 */
function joinLines({ content, openStart, openEnd }: Slice, { dragging }: EditorView) {
  const opened = (node: Node | null, depth: number) => {
    if (isLongCode(node) || isQuotedList(node)) return 0
    return node?.type.name === NodeName.Paragraph && !dragging ? 1 : depth
  }
  return new Slice(content, opened(content.firstChild, openStart), opened(content.lastChild, openEnd))
}

/** A summary is one line: the texts of all stand in it with blanks between them, and pictures come after the list. */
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

/** Marked text that is let go in a summary or in code, which it would part. */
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

/** A name that a code editor copied stays in its line, of which the toolkit would make code. */
function pasteCodeInLine(view: EditorView, { clipboardData }: ClipboardEvent) {
  const text = clipboardData?.getData('vscode-editor-data') ? clipboardData.getData('text/plain') : ''
  return /^[^\r\n]+$/.test(text) && view.pasteText(text)
}

const isInCode = ({ schema, storedMarks, selection }: EditorState) =>
  Boolean(schema.marks[MarkName.Code]!.isInSet(storedMarks ?? selection.$from.marks()))

/** What other programs copied arrives as it will be read. */
export const pastedText = Extension.create({
  name: 'pastedText',
  addProseMirrorPlugins() {
    return [
      new Plugin({
        props: {
          clipboardParser: parserOfPasted(this.editor.schema),
          clipboardSerializer: serializerOfCopied(this.editor.schema),
          transformPastedHTML: mendPastedHTML,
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
        /** A name that is pasted ends as one that is typed between its signs: what follows is no code. */
        appendTransaction(transactions, before, state) {
          const hasEntered = transactions.some(tr => tr.getMeta('paste')) && isInCode(state) && !isInCode(before)
          return hasEntered ? state.tr.removeStoredMark(state.schema.marks[MarkName.Code]!) : null
        },
      }),
    ]
  },
})
