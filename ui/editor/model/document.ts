import type { Editor, JSONContent } from '@tiptap/core'
import type { Fragment } from '@tiptap/pm/model'
import { isBlank } from '#client/util/text.ts'
import { CONTENT_NODE_NAMES, NodeName } from './names.ts'

const COUNTING = new Set<string | undefined>([...CONTENT_NODE_NAMES, NodeName.Mention, NodeName.UnsupportedElement])

/** Whether a node contains only whitespace and empty blocks. Emojis, mentions and pictures count as content. */
export const isDocEmpty = (node: JSONContent): boolean =>
  isBlank(node.text) && !COUNTING.has(node.type) && (node.content ?? []).every(isDocEmpty)

export const isEditorEmpty = (editor: Editor | null | undefined) =>
  !editor || editor.isEmpty || isDocEmpty(editor.getJSON())

const isBare = (node?: JSONContent) => node?.type === NodeName.Paragraph && !node.content?.length

/** Returns a document without the empty paragraphs at its start and end. */
export function trimDoc(doc: JSONContent): JSONContent {
  const content = doc.content ?? []
  const first = content.findIndex(node => !isBare(node))
  const last = content.findLastIndex(node => !isBare(node))
  return { ...doc, content: first < 0 ? [] : content.slice(first, last + 1) }
}

/** Returns an attribute as a number, or null if it is blank or not numeric. */
export function getNumericNodeAttribute({ attrs }: Pick<JSONContent, 'attrs'>, name: string) {
  const given = attrs?.[name]
  const number = given == null || String(given).trim() === '' ? Number.NaN : Number(given)
  return Number.isNaN(number) ? null : number
}

export const getTrimmedJSON = (editor: Editor) => trimDoc(editor.getJSON())

/** Returns content as plain text, with a line for each text block. */
export const linesOf = (content: Fragment) =>
  content.textBetween(0, content.size, '\n', node => node.type.spec.toText?.({ node }) ?? '')
