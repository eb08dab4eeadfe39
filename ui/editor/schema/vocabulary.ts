import type { AnyExtension, Editor } from '@tiptap/core'
import { MarkName, NodeName } from '../model/names.ts'

/** The format in which a text is saved. */
export type Vocabulary = 'message' | 'look'
type Part = NodeName | MarkName

/** Nodes and marks that each format doesn't support. */
const UNSUPPORTED: Record<Vocabulary, Part[]> = {
  message: [],
  look: [NodeName.Mention, NodeName.MImage, NodeName.StandardEmoji, NodeName.TaggedGroup, MarkName.Link],
}

/**
 * Keeps a node or mark in the schema, so that a text that contains it stays complete, but prevents adding another one
 * with keys or by pasting HTML.
 */
const preventInsertion = (part: AnyExtension) =>
  part.extend({ parseHTML: () => [], addKeyboardShortcuts: () => ({}), addProseMirrorPlugins: () => [] })

export const forVocabulary = (vocabulary: Vocabulary, extensions: AnyExtension[]) =>
  extensions.map(part => (UNSUPPORTED[vocabulary].some(name => name === part.name) ? preventInsertion(part) : part))

/** Whether a text supports a node or mark. Check this before offering or inserting one. */
export function supportsPart({ schema }: Editor, name: Part) {
  const { spec } = schema.nodes[name] ?? schema.marks[name]!
  return Boolean(spec.parseDOM?.length)
}
