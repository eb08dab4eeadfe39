import { expect, it } from 'vitest'
import { editorContentStyleSheet } from '#ui/editor/contentStyleSheet.ts'
import { parseHTMLFragment } from './fragment.ts'
import { buildStyledTree } from './styledTree.ts'

it('neither loads resources nor runs scripts of a text', async () => {
  const tried: string[] = []
  Object.assign(window, { tried })
  const bad = '<img src="data:image/png,x" onerror="tried.push(1)"><script>tried.push(2)</script>'
  const { fragment, css } = parseHTMLFragment(`<style>a {}</style> \n text${bad}<div><style>b {}</style></div>`)
  const { tree } = buildStyledTree(fragment, css, 100)
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(tried).toEqual([])
  expect(css).toBe('a {}\nb {}\n')
  expect(tree.children.map(({ tagName, textContent }) => textContent ?? tagName)).toEqual(['text', 'img', 'div'])
})

it('styles quotes and code blocks with fonts and colors that a canvas accepts', () => {
  document.body.style.cssText = '--action-color: #0e77c6; --off-background-color: #ededed'
  const { fragment } = parseHTMLFragment(
    '<blockquote class="de-blockquote">a</blockquote><pre class="de-code-block"><code>b</code></pre>',
  )
  const [quotation, block] = buildStyledTree(fragment, editorContentStyleSheet, 100).tree.children
  const context = document.createElement('canvas').getContext('2d')!
  const accepts = (color: string) => {
    context.fillStyle = '#123456'
    context.fillStyle = color
    return context.fillStyle !== '#123456'
  }
  const { borderLeftColor, borderLeftWidth, borderTopLeftRadius, backgroundColor } = quotation!.style
  expect([accepts(borderLeftColor), accepts(backgroundColor), borderLeftWidth, borderTopLeftRadius]).toEqual([
    true,
    true,
    4,
    0,
  ])
  expect(block!.children[0]!.style.fontFamily).toMatch(/monospace$/)
  document.body.removeAttribute('style')
})
