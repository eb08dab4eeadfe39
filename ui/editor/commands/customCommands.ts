import { type Command, Extension } from '@tiptap/core'
import { NodeSelection, Plugin, PluginKey, Selection } from '@tiptap/pm/state'
import { JSONContentBuilder as build, type ImageAttributes, type LocalPicture } from '../model/jsonContentBuilder.ts'
import { NodeName } from '../model/names.ts'
import { pastedPictures } from '../paste/pastedPictures.ts'

interface Options {
  onEmojiTrigger(): void
  onGiphyTrigger(): void
}
declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    customCommands: {
      /** Duplicates the innermost block at the start of the selection. */
      duplicateNode(): ReturnType
      insertGif(url: string): ReturnType
      requestEmojiSelection(): ReturnType
      requestGifSelection(): ReturnType
      uploadImage(file: LocalPicture): ReturnType
    }
  }
}

/**
 * Inserts a picture after the selection, and puts the caret below it. A summary can hold only text, so there the
 * picture goes after the toggle list.
 */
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

/** Duplicates a block. For a summary, duplicates the whole toggle list, since a summary can't exist on its own. */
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

/** Commands of menus and toolbars other than formatting. Also handles pasted and dropped pictures. */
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
      return [new Plugin({ key: new PluginKey('customCommandsPaste'), props: pastedPictures(this.editor) })]
    },
  })
