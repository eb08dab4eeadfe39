import { type Command, type Editor, Extension } from '@tiptap/core'
import type { Fragment } from '@tiptap/pm/model'
import type { EditorProps } from '@tiptap/pm/view'
import { NodeSelection, Plugin, PluginKey, Selection } from '@tiptap/pm/state'
import { useAlertStore } from '#client/stores/alert.ts'
import { takePictures } from '#ui/kit/forms/files.ts'
import { JSONContentBuilder as build, type ImageAttributes, type LocalPicture } from '../model/jsonContentBuilder.ts'
import { NodeName } from '../model/names.ts'
import { holdsText, lacksPictures } from '../paste/pastedHTML.ts'

interface Options {
  onEmojiTrigger(): void
  onGiphyTrigger(): void
}
declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    customCommands: {
      /** The innermost block at the selection's start, once more after itself. */
      duplicateNode(): ReturnType
      insertGif(url: string): ReturnType
      requestEmojiSelection(): ReturnType
      requestGifSelection(): ReturnType
      uploadImage(file: LocalPicture): ReturnType
    }
  }
}

/** Puts a chosen or pasted picture where the caret is; its view uploads it. */
export const insertImageFile = (editor: Editor, file: LocalPicture) => editor.commands.uploadImage(file)

/** What is selected stays, and typing goes on below the picture. A summary holds text alone, so there it comes after. */
const insertImage =
  (image: ImageAttributes): Command =>
  ({ chain, tr }) => {
    const { $to } = tr.selection
    const position = $to.parent.type.name === NodeName.DetailsSummary ? $to.after(-1) : $to.pos
    return chain()
      .focus()
      .insertContentAt(position, build.createImage(image))
      .command(putCaretBelow)
      .scrollIntoView()
      .run()
  }

const putCaretBelow: Command = ({ tr, state }) => {
  if (!(tr.selection instanceof NodeSelection)) return true
  const end = tr.selection.to
  if (!tr.doc.resolve(end).nodeAfter?.isTextblock) tr.insert(end, state.schema.nodes[NodeName.Paragraph]!.create())
  tr.setSelection(Selection.near(tr.doc.resolve(end), 1))
  return true
}

/** A summary is no block of its own: with it goes the whole toggle list. */
const duplicateNode: Command = ({ tr, dispatch }) => {
  const { selection } = tr
  const { $from } = selection
  const isBlock = selection instanceof NodeSelection && selection.node.isBlock
  if (!isBlock && !$from.depth) return false
  const depth = $from.depth - ($from.parent.type.name === NodeName.DetailsSummary ? 1 : 0)
  const [node, end] = isBlock ? [selection.node, selection.to] : [$from.node(depth), $from.after(depth)]
  if (dispatch) tr.insert(end, node.type.create(node.attrs, node.content, node.marks))
  return true
}

/** What the menus and toolbars ask of an editor beside formatting; it also takes pictures that are pasted or dropped. */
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
        duplicateNode: () => duplicateNode,
        insertGif: url => insertImage({ customSource: url }),
        uploadImage: file => insertImage({ file }),
      }
    },
    addProseMirrorPlugins() {
      const { editor } = this
      const props: EditorProps = {
        handlePaste: (_view, { clipboardData }, { content }) =>
          pasteFiles(editor, clipboardData) || pasteLocalPicture(editor, content),
        // The browser adds a file to a picture that is dragged within the page.
        handleDrop: (view, event) => !view.dragging && dropFiles(editor, event),
      }
      return [new Plugin({ key: new PluginKey('customCommandsPaste'), props })]
    },
  })

/** Office programs add a picture of the text that they copy: there, the text counts. */
function filesOf(data: DataTransfer | null) {
  const html = data?.getData('text/html') ?? ''
  const files = holdsText(html) ? [] : [...(data?.files ?? [])]
  if (!files.length && lacksPictures(html))
    useAlertStore().addErrorAlert('Upload Error', 'Some pictures did not come along. Copy each of them alone.')
  return files
}

/** All of them or none. Refused files are dealt with, too: the toolkit would only try to paste them once more. */
function pasteFiles(editor: Editor, data: DataTransfer | null) {
  const files = filesOf(data)
  const pictures = takePictures(files)
  if (pictures.length === files.length) for (const picture of pictures) insertImageFile(editor, picture)
  return files.length > 0
}

/** One that came without a file goes where its file would. */
function pasteLocalPicture(editor: Editor, { childCount, firstChild }: Fragment) {
  const file: LocalPicture | null = childCount === 1 && firstChild!.attrs.file
  return file ? insertImageFile(editor, file) : false
}

/** The pictures among them, where they are let go. */
function dropFiles(editor: Editor, { dataTransfer, clientX, clientY }: DragEvent) {
  const files = filesOf(dataTransfer)
  if (!files.length) return false
  const pictures = takePictures(files)
  const target = editor.view.posAtCoords({ left: clientX, top: clientY })
  if (target && pictures.length) editor.commands.setTextSelection(target.pos)
  for (const picture of pictures) insertImageFile(editor, picture)
  return true
}
