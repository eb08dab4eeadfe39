import { userEvent } from 'vitest/browser'
import { expect, test, vi } from 'vitest'
import { h, useTemplateRef } from 'vue'
import { mount } from '../testing.ts'
import { DisplayElementBuilder as build } from './convert/displayElementBuilder.ts'
import DisplayEditor from './DisplayEditor.vue'
import type { DisplayEditorHandle } from './useDisplayEditor.ts'

const element = build.createRoot([build.createBlock([build.createText('Hello')])])

/** Shows an editor and hands over what it exposes. */
async function open(props: Record<string, unknown>) {
  let handle!: Readonly<{ value: DisplayEditorHandle | null }>
  const Parent = {
    setup() {
      handle = useTemplateRef<DisplayEditorHandle>('editor')
      return () => h(DisplayEditor, { ref: 'editor', ...props })
    },
  }
  const page = await mount(Parent)
  return { ...page, handle: handle.value! }
}

test('a text that is only read needs no editor, and saves as it came', async () => {
  const ready = vi.fn()
  const { handle, root } = await open({ element, onReady: ready })
  expect(root.querySelector('.ProseMirror')?.textContent).toBe('Hello')
  expect(handle.editor).toBeNull()
  expect(handle.contentEl?.textContent).toBe('Hello')
  expect(handle.save()).toEqual(element)
  expect(ready).toHaveBeenCalledOnce()
})

test('typing changes the text, and Enter sends it', async () => {
  const [ready, send] = [vi.fn(), vi.fn()]
  const { handle } = await open({ element, editable: true, enterToSend: true, onReady: ready, onSend: send })
  await vi.waitFor(() => expect(ready).toHaveBeenCalled())
  handle.focus('end')
  await userEvent.keyboard(' there{Enter}')
  expect(send).toHaveBeenCalledOnce()
  expect(handle.save()).toEqual(build.createRoot([build.createBlock([build.createText('Hello there')])]))
  handle.clear()
  await userEvent.keyboard('{Enter}')
  expect(send).toHaveBeenCalledOnce()
})
