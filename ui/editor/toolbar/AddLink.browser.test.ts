import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import { JSONContentBuilder as build } from '../model/jsonContentBuilder.ts'
import { openForTyping, outlineOf } from '../testing.ts'
import AddLink from './AddLink.vue'

test.each([
  ['links the selected text', [1, 4], 'example.com/a', '', 'one two', 'one', 'https://example.com/a'],
  [
    'uses the address as the text if none is given',
    [8, 8],
    'example.com',
    '',
    'one twoexample.com',
    'example.com',
    'https://example.com',
  ],
  ['uses the given text', [8, 8], 'HTTP://example.com', 'here', 'one twohere', 'here', 'http://example.com'],
] as const)('%s', async (_, [from, to], address, text, content, linked, href) => {
  await page.viewport(1280, 800)
  const { editor } = await openForTyping()
  editor.commands.setContent('<p>one two</p>')
  editor.commands.setTextSelection({ from, to })
  const { find } = await mount(AddLink, { editor })
  await expect.poll(() => document.activeElement?.getAttribute('placeholder')).toContain('URL')

  const submit = () => find<HTMLButtonElement>('[type=submit]')!
  await userEvent.keyboard('no address')
  expect(submit().disabled).toBe(true)
  await userEvent.keyboard('{Tab}')
  expect(find('.field')!.textContent).toContain('This does not appear to be a valid URL.')
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}')
  await userEvent.fill(document.activeElement!, address)
  if (text) await userEvent.keyboard(`{Tab}${text}`)
  await userEvent.click(submit())

  expect(editor.getText()).toBe(content)
  const link = editor.view.dom.querySelector('a')!
  expect([link.textContent, link.getAttribute('href')]).toEqual([linked, href])
  await expect.poll(() => editor.view.hasFocus()).toBe(true)
})

test.each([
  ['the emoji and the bold letter in it', [1, 5], 'paragraph(a standardEmoji b c) mImage paragraph(d)'],
  ['a picture', [6, 7], 'paragraph(a standardEmoji b c) mImage paragraph(a.com) paragraph(d)'],
  ['all lines', [1, 9], 'paragraph(a standardEmoji b c) mImage paragraph(d)'],
])('keeps %s when the selection becomes a link', async (_, [from, to], expected) => {
  const { editor } = await openForTyping()
  const emoji = build.createStandardEmoji('🎉')
  const line = build.createParagraph([
    build.createText('a'),
    emoji,
    build.applyBold(build.createText('b')),
    build.createText('c'),
  ])
  const content = [line, build.createImage({ uuid: '1' }), build.createParagraph(build.createInlineCode('d'))]
  editor.commands.setContent({ type: 'doc', content })
  if (to === 7) editor.commands.setNodeSelection(6)
  else editor.commands.setTextSelection({ from: from!, to: to! })
  await mount(AddLink, { editor })
  await expect.poll(() => document.activeElement?.getAttribute('placeholder')).toContain('URL')
  await userEvent.keyboard('a.com{Enter}')
  await expect.poll(() => editor.view.dom.querySelector('a')?.getAttribute('href')).toBe('https://a.com')
  expect(outlineOf(editor)).toBe(expected)
})

test('converts selected code to the text of the link', async () => {
  const { editor } = await openForTyping()
  editor.chain().setContent('<pre><code>one</code></pre>').selectAll().run()
  await mount(AddLink, { editor })
  await expect.poll(() => document.activeElement?.getAttribute('placeholder')).toContain('URL')
  await userEvent.keyboard('a.com{Enter}')
  await expect.poll(() => editor.view.dom.querySelector('a')?.textContent).toBe('one')
})

test('refuses a text that is the address of another site', async () => {
  const { editor } = await openForTyping()
  editor.chain().setContent('<p>old.com</p>').selectAll().run()
  await mount(AddLink, { editor })
  await expect.poll(() => document.activeElement?.getAttribute('placeholder')).toContain('URL')
  await userEvent.keyboard('new.com{Enter}')
  await expect
    .poll(() => document.body.textContent)
    .toContain('The text and the link are different addresses. Change one of them.')
  await userEvent.keyboard('{Tab}{Control>}a{/Control}{Backspace}{Enter}')
  await expect.poll(() => editor.getText()).toBe('new.com')
})
