import type { Editor } from '@tiptap/core'
import { unbuilt } from '../../unbuilt.ts'
import { BlockIdentifier } from '../model/names.ts'

/** What a block can be turned into. */
export const BLOCK_KINDS = [
  BlockIdentifier.HeadingOne,
  BlockIdentifier.HeadingTwo,
  BlockIdentifier.HeadingThree,
  BlockIdentifier.Text,
  BlockIdentifier.Blockquote,
  BlockIdentifier.BulletedList,
  BlockIdentifier.NumberedList,
  BlockIdentifier.CodeBlock,
  BlockIdentifier.Details,
] as const

/** The kind of the selected block; null for several blocks, and for kinds that can't be chosen. */
export const blockKind: (editor: Editor) => BlockIdentifier | null = unbuilt
/** Turns the block at a position into another kind. A toggle list or a quote around it goes first. */
export const setBlockKind: (editor: Editor, kind: BlockIdentifier, pos?: number) => void = unbuilt
export const duplicateBlock: (editor: Editor, pos: number) => void = unbuilt
export const deleteBlock: (editor: Editor, pos: number) => void = unbuilt
