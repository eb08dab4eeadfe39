import type { Editor } from '@tiptap/core'
import type { Fragment, Slice } from '@tiptap/pm/model'
import type { EditorProps } from '@tiptap/pm/view'
import { useAlertStore } from '#client/stores/alert.ts'
import { refuseFiles, takePictures } from '#ui/kit/forms/files.ts'
import type { LocalPicture } from '../model/jsonContentBuilder.ts'
import { NodeName } from '../model/names.ts'
import { takesPart } from '../schema/vocabulary.ts'
import { holdsText, lacksPictures } from './pastedHTML.ts'

/** Puts a chosen or pasted picture where the caret is; its view uploads it. */
export const insertImageFile = (editor: Editor, file: LocalPicture) => editor.commands.uploadImage(file)

const htmlOf = (data: DataTransfer | null) => data?.getData('text/html') ?? ''
/** Office programs add a picture of the text that they copy: there, the text counts. */
const filesAlone = (data: DataTransfer | null) => (holdsText(htmlOf(data)) ? [] : [...(data?.files ?? [])])

/** Pastes only words and emojis into a text that takes no pictures. Where there are none, what is selected stays. */
function refusePictures(data: DataTransfer | null, { content }: Slice) {
  const [files, words] = [filesAlone(data), content.textBetween(0, content.size, '\n', '.')]
  const isPicture = files.length > 0 || (!words.trim() && /<img\b/i.test(htmlOf(data)))
  if (isPicture) refuseFiles(files)
  return isPicture || !words
}

function filesOf(data: DataTransfer | null) {
  const files = filesAlone(data)
  if (!files.length && lacksPictures(htmlOf(data)))
    useAlertStore().addErrorAlert('Upload Error', 'Some pictures did not come along. Copy each of them alone.')
  return files
}

/**
 * Takes pasted files, all of them or none. Refused files are dealt with, too: the toolkit would only try to paste them
 * once more.
 */
function pasteFiles(editor: Editor, data: DataTransfer | null) {
  const files = filesOf(data)
  const pictures = takePictures(files)
  if (pictures.length === files.length) for (const picture of pictures) insertImageFile(editor, picture)
  return files.length > 0
}

/** Takes a pasted picture that came without a file, and puts it where its file would go. */
function pasteLocalPicture(editor: Editor, { childCount, firstChild }: Fragment) {
  const file: LocalPicture | null = childCount === 1 && firstChild!.attrs.file
  return file ? insertImageFile(editor, file) : false
}

/** Puts the pictures among dropped files where they are let go. Within a line, they would part its words: they go below. */
function dropFiles(editor: Editor, { dataTransfer, clientX, clientY }: DragEvent) {
  const files = filesOf(dataTransfer)
  if (!files.length) return false
  const pictures = takePictures(files)
  const target = editor.view.posAtCoords({ left: clientX, top: clientY })
  if (target && pictures.length) {
    const $place = editor.state.doc.resolve(target.pos)
    const isInLine = $place.parent.isTextblock && $place.parentOffset > 0
    editor.commands.setTextSelection(isInLine ? $place.end() : target.pos)
  }
  for (const picture of pictures) insertImageFile(editor, picture)
  return true
}

/** What becomes of pictures that are pasted or dropped. */
export const pastedPictures = (editor: Editor): EditorProps =>
  takesPart(editor, NodeName.MImage)
    ? {
        handlePaste: (_view, { clipboardData }, { content }) =>
          pasteFiles(editor, clipboardData) || pasteLocalPicture(editor, content),
        // The browser adds a file to a picture that is dragged within the page.
        handleDrop: (view, event) => !view.dragging && dropFiles(editor, event),
      }
    : { handlePaste: (_view, { clipboardData }, slice) => refusePictures(clipboardData, slice) }
