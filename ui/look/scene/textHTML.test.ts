import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import * as P from '#protocol'
import type { Emoji } from '#client/model/creatables/emoji.ts'
import { useReactablesStore } from '#client/stores/reactables.ts'
import { LookElementBuilder as build } from '#ui/editor/convert/lookElementBuilder.ts'
import { computeHTML } from './textHTML.ts'

const htmlOf = (element: P.Look.Element) =>
  computeHTML(P.Look.Element.Display(new P.Look.Display({ elements: new P.Look.Elements([element]) })))
const line = (text: string) => build.createBlock([build.createText(text)])

it('keeps empty lines', () => {
  const blank = [build.createBlock([]), build.createHeading([], 2), build.createCodeBlock('')]
  expect(blank.map(htmlOf)).toEqual([
    '<p><br></p>',
    '<h2><br></h2>',
    '<pre class="de-code-block"><code><br></code></pre>',
  ])
})

it('keeps consecutive spaces and an empty last line of code, which HTML omits', () => {
  expect([line('a b'), line('a  b'), build.createCodeBlock('a\n')].map(htmlOf)).toEqual([
    '<p>a b</p>',
    '<div style="white-space: pre-wrap"><p>a  b</p></div>',
    '<pre class="de-code-block"><code>a\n\n</code></pre>',
  ])
})

it('contains the character of an emoji', () => {
  setActivePinia(createPinia())
  useReactablesStore().emojis.set(3, { kind: '🎈' } as Emoji)
  expect(htmlOf(build.createBlock([build.createEmoji(3)]))).toBe('<p><span data-emoji-id="3">🎈</span></p>')
})
