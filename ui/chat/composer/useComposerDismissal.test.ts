import { expect, test, vi } from 'vitest'
import { h, ref } from 'vue'
import { APP_LAYER_ID, OVERLAY_LAYER_ID, TOOLTIP_LAYER_ID } from '#ui/kit/base/layers.ts'
import { mount } from '../../testing.ts'
import { useComposerDismissal } from './useComposerDismissal.ts'

async function open() {
  const [composer, isComposing, cancel] = [ref<HTMLElement | null>(null), ref(true), vi.fn()]
  const { root, find } = await mount({
    setup() {
      useComposerDismissal(composer, { isComposing, onCancelled: cancel })
      return () =>
        h('div', { id: APP_LAYER_ID }, [
          h('p'),
          h('form', { ref: composer }, h('input')),
          h('div', { class: 'phone-de-inline-menu' }, h('button')),
        ])
    },
  })
  /** Puts content into a layer above the page. */
  const float = (layer: string, content: string) => {
    root.querySelector(`#${layer}`)!.innerHTML = content
  }
  return { isComposing, cancel, find, float }
}
const pressEscape = () => document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))

test('ends composing on a click outside the composer, but not in a toolbar or picker', async () => {
  const { cancel, find, float } = await open()
  float(OVERLAY_LAYER_ID, '<div role="dialog"><i></i></div>')
  const press = (selector: string) => {
    cancel.mockClear()
    for (const type of ['mousedown', 'click']) find(selector)!.dispatchEvent(new MouseEvent(type, { bubbles: true }))
    return cancel.mock.calls.length
  }
  expect(['p', 'input', '.phone-de-inline-menu button', '[role=dialog] i'].map(press)).toEqual([1, 0, 0, 0])
})

test('ends composing on Escape, unless a list box is open', async () => {
  const { isComposing, cancel, float } = await open()
  float(TOOLTIP_LAYER_ID, '<div role="listbox"></div>')
  pressEscape()
  expect(cancel).not.toHaveBeenCalled()
  float(TOOLTIP_LAYER_ID, '<div role="tooltip"></div>')
  pressEscape()
  isComposing.value = false
  await Promise.resolve()
  pressEscape()
  expect(cancel).toHaveBeenCalledOnce()
})
