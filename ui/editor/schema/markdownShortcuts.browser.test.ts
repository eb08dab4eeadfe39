import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { openForTyping } from '../testing.ts'

const typed = async (text: string) => {
  const { editor } = await openForTyping()
  editor.view.focus()
  await userEvent.keyboard(text)
  return editor
}

test.each([
  ['**bold** and *slanted* or _slanted_', '<strong>bold</strong> and <em>slanted</em> or <em>slanted</em>'],
  ['**two words**, ~~gone~~.', '<strong>two words</strong>, <s>gone</s>.'],
  ['("*a*", **b**)', '("<em>a</em>", <strong>b</strong>)'],
  ['`code`s', '<code class="de-code">code</code>s'],
  ['`ls *a*` *b*', '<code class="de-code">ls *a*</code> <em>b</em>'],
  ['the ` key *then* Enter', 'the ` key <em>then</em> Enter'],
  ['**注意**：次は`npm`で', '<strong>注意</strong>：次は<code class="de-code">npm</code>で'],
])('formats %j', async (text, html) => {
  expect((await typed(text)).getHTML()).toBe(`<p>${html}</p>`)
})

test.each([
  'rm *.c *.h foo*',
  'a * b * c',
  '__init__ _ _',
  '2*3*4 a_b_c',
  '_private_name *foo*.txt',
  '_案_最終 ~~ね~~え',
  'f(*a, *b) and g(**c)',
  '_a, _b and c__d',
  '** no ** ~~ no ~~',
  '/*note*/ *.*',
  'char *p; /* note */',
  'don`t and won`t',
])('leaves %j unformatted when it is typed or pasted', async text => {
  const editor = await typed(text)
  expect(editor.getHTML()).toBe(`<p>${text}</p>`)
  editor.commands.clearContent()
  editor.view.pasteText(`${text} **a** *b* \`c\``)
  expect(editor.getHTML()).toBe(`<p>${text} **a** *b* \`c\`</p>`)
})
