import type { AnyExtension, Editor } from '@tiptap/core'
import { MarkName, NodeName } from '../model/names.ts'

/** What a text is saved as. */
export type Vocabulary = 'message' | 'look'
type Part = NodeName | MarkName

/** The parts that each kind of text has no place for. */
const FOREIGN: Record<Vocabulary, Part[]> = {
  message: [],
  look: [NodeName.Mention, NodeName.MImage, NodeName.StandardEmoji, NodeName.TaggedGroup, MarkName.Link],
}

/**
 * Keeps a part in the schema, so that a text which has it stays whole, but lets neither keys nor HTML bring in another
 * one.
 */
const close = (part: AnyExtension) =>
  part.extend({ parseHTML: () => [], addKeyboardShortcuts: () => ({}), addProseMirrorPlugins: () => [] })

export const forVocabulary = (vocabulary: Vocabulary, extensions: AnyExtension[]) =>
  extensions.map(part => (FOREIGN[vocabulary].some(name => name === part.name) ? close(part) : part))

/** Whether a text takes such a part. Whatever offers one or brings one in asks this. */
export function takesPart({ schema }: Editor, name: Part) {
  const { spec } = schema.nodes[name] ?? schema.marks[name]!
  return Boolean(spec.parseDOM?.length)
}
