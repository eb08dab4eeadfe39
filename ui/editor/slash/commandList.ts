import { type AnyExtension, Extension } from '@tiptap/core'
import { SLASH_LIST_PRIORITY } from '../commands/sendKeymaps.ts'

/** Opens the list of blocks when "/" is typed. */
export const commandList: AnyExtension = Extension.create({ name: 'commandList', priority: SLASH_LIST_PRIORITY })
