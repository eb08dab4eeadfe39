import { expect, onTestFinished, test, vi } from 'vitest'
import { mount } from '#ui/testing.ts'
import { DisplayElementBuilder as build } from '../convert/displayElementBuilder.ts'
import { openDocument } from '../convert/openDocument.ts'
import { openForTyping } from '../testing.ts'
import { ReadOnlyContent } from './ReadOnlyContent.ts'

const { createBlock: block, createText: text } = build

/** Selects everything in an element, and returns what is copied to the clipboard. */
function copy(el: HTMLElement) {
  getSelection()!.selectAllChildren(el)
  const clipboardData = new DataTransfer()
  el.dispatchEvent(new ClipboardEvent('copy', { bubbles: true, cancelable: true, clipboardData }))
  return { html: clipboardData.getData('text/html'), text: clipboardData.getData('text/plain') }
}

test('restores a message that is copied and pasted into an editor', async () => {
  const element = build.createRoot([
    block([text('a '), build.createStandardEmoji('🎉'), build.createMention(7), build.createCustomEmoji(4)]),
    block(),
    build.createHeading([build.createBold([text('b ')])], 2),
    build.createUnorderedList([block([text('c')]), block([build.createSpoiler([text('d')])])]),
    build.createCodeBlock('e\n\n  f'),
    block([text('  i\tj   '), build.createBold([text('k')])]),
    build.createDetails([text('l')], [block([text('m')])]),
    build.createUploadedImage('0d9f4c0e-4a5c-4b54-9b5e-3f2b2a1c7d10'),
    block([build.createColor('red', [text('g')]), build.createLink('https://a.example/b', 'h')]),
  ])
  const { find } = await mount(ReadOnlyContent, { doc: openDocument(element) })
  const copied = copy(find('.tiptap')!)
  expect(copied.text).toBe('a 🎉@\n\nb \nc\nd\ne\n\n  f\n  i\tj   k\nl\nm\ngh')

  const { editor, handle } = await openForTyping()
  editor.view.pasteHTML(copied.html)
  expect(handle.save()).toEqual(element)
})

test.each([
  ['a formatted word', block([build.createBold([text('word')])]), '<strong>or</strong>'],
  ['code', build.createCodeBlock('a\nbc'), '<pre><code>\nb</code></pre>'],
])('copies a part of %s with its format, and without styles of the page', async (_, element, copied) => {
  const { find } = await mount(ReadOnlyContent, { doc: openDocument(build.createRoot([element])) })
  const words = find('strong, code')!
  getSelection()!.setBaseAndExtent(words.firstChild!, 1, words.firstChild!, 3)
  const clipboardData = new DataTransfer()
  words.dispatchEvent(new ClipboardEvent('copy', { bubbles: true, cancelable: true, clipboardData }))
  expect(clipboardData.getData('text/html')).toBe(copied)
})

test('keeps the space after a copied word when it is pasted into a text', async () => {
  const { find } = await mount(ReadOnlyContent, { doc: openDocument(build.createRoot([block([text('one ')])])) })
  const { editor } = await openForTyping()
  editor.chain().setContent('<p>xy</p>').setTextSelection(2).run()
  editor.view.pasteHTML(copy(find('p')!).html)
  expect(editor.getText()).toBe('xone y')
})

test('omits text that can’t be selected, also in browsers that only support `-webkit-user-select`', async () => {
  const { find } = await mount(ReadOnlyContent, { doc: openDocument(build.createRoot([block([text('word')])])) })
  const time = document.createElement('time')
  time.style.userSelect = 'none'
  time.append('1 minute ago')
  find('p')!.after(time)
  const styleOf = getComputedStyle
  const get = (style: object, name: string) => (name === 'userSelect' ? undefined : Reflect.get(style, name))
  vi.stubGlobal('getComputedStyle', (el: Element) => new Proxy(styleOf(el), { get }))
  onTestFinished(() => void vi.unstubAllGlobals())
  expect(copy(find('.tiptap')!).text).toBe('word')
})
