import { type Editor, Extension } from '@tiptap/core'
import { unbuilt } from '../../unbuilt.ts'

interface Options {
  onEmojiTrigger(): void
  onGiphyTrigger(): void
}
declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    customCommands: {
      duplicateNode(): ReturnType
      insertGif(url: string): ReturnType
      requestEmojiSelection(): ReturnType
      requestGifSelection(): ReturnType
      uploadImage(file: File): ReturnType
    }
  }
}

/** Puts a chosen or pasted picture where the caret is; its view uploads it. */
export const insertImageFile: (editor: Editor, file: File) => boolean = unbuilt

/** What the menus and toolbars ask of an editor beside formatting; it also takes pictures that are pasted. */
export const customCommands = ({ onEmojiTrigger, onGiphyTrigger }: Options) =>
  Extension.create({
    name: 'customCommands',
    addCommands() {
      const ask = (trigger: () => void) => () => () => {
        trigger()
        return true
      }
      return {
        requestEmojiSelection: ask(onEmojiTrigger),
        requestGifSelection: ask(onGiphyTrigger),
        duplicateNode: () => unbuilt,
        insertGif: () => unbuilt,
        uploadImage:
          file =>
          ({ editor }) =>
            insertImageFile(editor as Editor, file),
      }
    },
  })
