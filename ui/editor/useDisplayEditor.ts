import type { FocusPosition, JSONContent } from '@tiptap/core'
import { isNodeRangeSelection } from '@tiptap/extension-node-range'
import { TextSelection } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { Editor } from '@tiptap/vue-3'
import { onBeforeUnmount, onMounted, ref, shallowRef, toRef, watch } from 'vue'
import type * as P from '#protocol'
import type { Group } from '#client/model/group/group.ts'
import { LocatedError } from '#client/util/errors.ts'
import { useWhenIdle } from '#ui/kit/base/useWhenIdle.ts'
import { customCommands } from './commands/customCommands.ts'
import { focusText } from './commands/focusText.ts'
import { provideNodeLoadingTracker } from './commands/nodeLoadingTracker.ts'
import { sendKeymaps } from './commands/sendKeymaps.ts'
import { provideUploadTracker } from './commands/uploadTracker.ts'
import { DisplayContentConverter } from './convert/displayContentConverter.ts'
import { openDocument } from './convert/openDocument.ts'
import { displayEditorExtensions, placeholder } from './displayEditorExtensions.ts'
import { createMentionExtension } from './mentions/createMentionExtension.ts'
import { linesOf, trimDoc } from './model/document.ts'
import { forVocabulary, type Vocabulary } from './schema/vocabulary.ts'

export interface DisplayEditorProps {
  editable?: boolean
  /** Whether an editable text is read-only at first, and becomes editable as soon as the page is idle. */
  late?: boolean
  padding?: 'none' | 'small' | 'medium'
  presentation?: 'default' | 'bordered' | 'message'
  /** Hides the block grip. */
  simple?: boolean
  disableBubbleMenu?: boolean
  element?: P.Display.Element | P.Look.Element | null
  enterToSend?: boolean
  /** Name of the text for screen readers. */
  label?: string
  /** Group whose members can be mentioned. Read once, when the editor is created. */
  mentionContext?: Group | null
  placeholder?: string | null
  /** Whether a new `element` replaces what the user wrote. */
  reactive?: boolean
  /** Determines what can be added to the text. Read once, when the editor is created. */
  vocabulary?: Vocabulary
}

/** What a `DisplayEditor` exposes to its parent. */
export interface DisplayEditorHandle {
  /** Null in a text that was never editable. */
  readonly editor: Editor | null
  readonly contentEl: HTMLElement | null
  readonly waitingOnUploads: boolean
  clear(): void
  focus(position?: FocusPosition): void
  save(): P.Display.Element
  /** Returns the text for a draft, which includes pictures that are still uploading. */
  saveDraft(): P.Display.Element
  saveAsLook(): P.Look.Element
}

interface Listeners {
  ready(): void
  send(): void
  updated(): void
  pickEmoji(): void
  pickGif(): void
}

/**
 * Destroys an editor. After everything was selected, ProseMirror leaves a listener on the document, which would keep
 * the editor in memory.
 */
function destroyEditor(editor: Editor) {
  const { input } = editor.view as unknown as { input: { hideSelectionGuard: EventListener } }
  editor.destroy()
  document.removeEventListener('selectionchange', input.hideSelectionGuard)
}

/**
 * Selects the text of selected blocks, so that text typed over them keeps the format at their start, as with any
 * selected text.
 */
function selectTextOfBlocks({ dispatch, state }: EditorView) {
  const { selection, tr } = state
  if (isNodeRangeSelection(selection)) dispatch(tr.setSelection(TextSelection.between(selection.$from, selection.$to)))
  return false
}

/** Holds the document, and creates Tiptap's editor once the text is editable. */
export function useDisplayEditor(props: DisplayEditorProps, listeners: Listeners) {
  const { waitingOnUploads } = provideUploadTracker()
  const loading = provideNodeLoadingTracker({ onLoaded: listeners.ready })
  function beginLoad() {
    const key = loading.addLoader()
    return () => loading.removeLoader(key)
  }

  /** The document that is shown while there is no editor. */
  const doc = shallowRef<JSONContent | null>(openDocument(props.element))
  const editor = shallowRef<Editor | null>(null)

  function createEditor() {
    const created = beginLoad()
    return new Editor({
      content: doc.value,
      editorProps: {
        attributes: () => ({ 'aria-label': props.label ?? 'Text', 'aria-multiline': 'true' }),
        clipboardTextSerializer: ({ content }) => linesOf(content),
        // In a message, text that replaces whole blocks starts without their format instead.
        handleKeyPress: view => props.vocabulary === 'look' && selectTextOfBlocks(view),
      },
      extensions: forVocabulary(props.vocabulary ?? 'message', [
        ...displayEditorExtensions,
        placeholder(() => props.placeholder),
        ...sendKeymaps(
          listeners.send,
          toRef(() => Boolean(props.enterToSend)),
        ),
        customCommands({ onEmojiTrigger: listeners.pickEmoji, onGiphyTrigger: listeners.pickGif }),
        createMentionExtension(props.mentionContext),
      ]),
      // Markdown is formatted only when it is typed.
      enablePasteRules: false,
      onCreate: created,
      onUpdate: listeners.updated,
    })
  }

  /**
   * Starts a command that replaces the text. It isn't added to the history, since undoing must not restore another
   * text.
   */
  const replacing = () => editor.value?.chain().setMeta('addToHistory', false)

  const hasTime = props.late ? useWhenIdle('input') : ref(true)
  watch(
    () => props.editable && hasTime.value,
    editable => {
      if (editor.value) editor.value.setEditable(Boolean(editable), false)
      else if (editable) editor.value = createEditor()
    },
    { immediate: true },
  )
  watch(
    () => props.element,
    element => {
      if (!props.reactive) return
      doc.value = openDocument(element)
      replacing()?.setContent(doc.value).run()
    },
  )
  onMounted(beginLoad())
  onBeforeUnmount(() => editor.value && destroyEditor(editor.value))

  /** Converts the current text, from the editor if there is one, or else from the document. */
  function saveWith<T>(name: string, fromEditor: (editor: Editor) => T, fromDocument: (content: JSONContent) => T): T {
    if (editor.value) return fromEditor(editor.value)
    if (!doc.value) throw new LocatedError(`DisplayEditor/${name}`, 'Editor not yet initialized.')
    return fromDocument(trimDoc(doc.value))
  }
  const convert = DisplayContentConverter
  return {
    doc,
    editor,
    waitingOnUploads,
    clear: () => void replacing()?.clearContent(true).run(),
    focus(position?: FocusPosition) {
      if (editor.value) focusText(editor.value, position)
    },
    save: () => saveWith('save', convert.toTorvel, convert.toTorvelFromJSONContent),
    saveDraft: () => saveWith('saveDraft', convert.toDraft, convert.toDraftFromJSONContent),
    saveAsLook: () => saveWith('saveAsLook', convert.toLookTorvel, convert.toLookTorvelFromJSONContent),
  }
}
