import '#ui/styles/index.css'
import { expect, test } from 'vitest'
import { DisplayElementBuilder as build } from '../convert/displayElementBuilder.ts'
import { openEditor, openForTyping } from '../testing.ts'

const line = (text: string) => build.createBlock([build.createText(text)])
const element = build.createRoot([
  build.createUnorderedList([line('one'), line('שתיים'), build.createUnorderedList([line('inner')])]),
  build.createBlockQuotes([line('ציטוט')]),
])

test('bullets and bars stand where the text begins, written and read', async () => {
  for (const { root } of [await openForTyping({ element }), await openEditor({ element })])
    expect([...root.querySelectorAll('li, blockquote')].map(side => getComputedStyle(side).direction)).toEqual([
      'ltr',
      'rtl',
      'ltr',
      'rtl',
    ])
})
