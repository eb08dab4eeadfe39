import type { Editor, JSONContent } from '@tiptap/core'
import { vi } from 'vitest'
import { h, nextTick, shallowReactive, useTemplateRef } from 'vue'
import { mount } from '../testing.ts'
import DisplayEditor from './DisplayEditor.vue'
import type { DisplayEditorHandle } from './useDisplayEditor.ts'

/** Mounts an editor, and returns what it exposes. */
export async function openEditor(props: Record<string, unknown> = {}) {
  let handle!: Readonly<{ value: DisplayEditorHandle | null }>
  const given = shallowReactive({ ...props })
  const Parent = {
    setup() {
      handle = useTemplateRef<DisplayEditorHandle>('editor')
      return () => h(DisplayEditor, { ref: 'editor', ...given })
    },
  }
  const page = await mount(Parent)
  return {
    ...page,
    handle: handle.value!,
    async change(changes: Record<string, unknown>) {
      Object.assign(given, changes)
      await nextTick()
    },
  }
}

/** Opens an editor and waits until it accepts input. */
export async function openForTyping(props: Record<string, unknown> = {}) {
  const ready = vi.fn()
  const page = await openEditor({ editable: true, onReady: ready, ...props })
  await vi.waitFor(() => ready.mock.calls.length || Promise.reject(new Error('The editor is not ready.')))
  const editor = page.handle.editor!
  return { ...page, editor }
}

/** Returns a short form of a node, such as `paragraph(text)` or `mImage`. */
export const outline = ({ type, text, content = [] }: JSONContent): string =>
  text ?? (content.length ? `${type}(${content.map(outline).join(' ')})` : type!)

export const outlineOf = (editor: Editor) => editor.getJSON().content.map(outline).join(' ')
