import type { Editor } from '@tiptap/core'
import type { Fragment, Slice } from '@tiptap/pm/model'
import type { EditorProps } from '@tiptap/pm/view'
import { useAlertStore } from '#client/stores/alert.ts'
import { filterPictures, refuseFiles } from '#ui/kit/forms/files.ts'
import type { LocalPicture } from '../model/jsonContentBuilder.ts'
import { NodeName } from '../model/names.ts'
import { supportsPart } from '../schema/vocabulary.ts'
import { hasUnreadablePictures, holdsText } from './pastedHTML.ts'

/** Inserts a chosen or pasted picture at the caret. Its view uploads it. */
export const insertImageFile = (editor: Editor, file: LocalPicture) => editor.commands.uploadImage(file)

const htmlOf = (data: DataTransfer | null) => data?.getData('text/html') ?? ''
/**
 * Returns the pasted files, or none if there is text, too, since office programs add a picture of the text that they
 * copy.
 */
const filesAlone = (data: DataTransfer | null) => (holdsText(htmlOf(data)) ? [] : [...(data?.files ?? [])])

/**
 * Refuses pictures in a text that supports none. Also cancels a paste without words and emojis, so that the selection
 * isn't deleted.
 */
function refusePictures(data: DataTransfer | null, { content }: Slice) {
  const [files, words] = [filesAlone(data), content.textBetween(0, content.size, '\n', '.')]
  const isPicture = files.length > 0 || (!words.trim() && /<img\b/i.test(htmlOf(data)))
  if (isPicture) refuseFiles(files)
  return isPicture || !words
}

function filesOf(data: DataTransfer | null) {
  const files = filesAlone(data)
  if (!files.length && hasUnreadablePictures(htmlOf(data)))
    useAlertStore().addErrorAlert(
      'Upload Error',
      'Some pictures could not be pasted. Copy and paste them one at a time.',
    )
  return files
}

/**
 * Inserts pasted pictures, or none of the files if one isn't a picture. Returns true for refused files, too, since
 * ProseMirror would otherwise try to paste them again.
 */
function pasteFiles(editor: Editor, data: DataTransfer | null) {
  const files = filesOf(data)
  const pictures = filterPictures(files)
  if (pictures.length === files.length) for (const picture of pictures) insertImageFile(editor, picture)
  return files.length > 0
}

/** Inserts a single picture from pasted HTML that is still to be uploaded, in the same way as a pasted file. */
function pasteLocalPicture(editor: Editor, { childCount, firstChild }: Fragment) {
  const file: LocalPicture | null = childCount === 1 && firstChild!.attrs.file
  return file ? insertImageFile(editor, file) : false
}

/** Inserts the pictures among dropped files at the pointer, or below the line there, since they would split it. */
function dropFiles(editor: Editor, { dataTransfer, clientX, clientY }: DragEvent) {
  const files = filesOf(dataTransfer)
  if (!files.length) return false
  const pictures = filterPictures(files)
  const target = editor.view.posAtCoords({ left: clientX, top: clientY })
  if (target && pictures.length) {
    const $place = editor.state.doc.resolve(target.pos)
    const isInLine = $place.parent.isTextblock && $place.parentOffset > 0
    editor.commands.setTextSelection(isInLine ? $place.end() : target.pos)
  }
  for (const picture of pictures) insertImageFile(editor, picture)
  return true
}

/** Returns the handlers for pasted and dropped pictures. */
export const pastedPictures = (editor: Editor): EditorProps =>
  supportsPart(editor, NodeName.MImage)
    ? {
        handlePaste: (_view, { clipboardData }, { content }) =>
          pasteFiles(editor, clipboardData) || pasteLocalPicture(editor, content),
        // Skip pictures that are dragged within the editor, for which the browser also adds a file.
        handleDrop: (view, event) => !view.dragging && dropFiles(editor, event),
      }
    : { handlePaste: (_view, { clipboardData }, slice) => refusePictures(clipboardData, slice) }
