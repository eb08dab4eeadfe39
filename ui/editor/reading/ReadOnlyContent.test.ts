import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '../../testing.ts'
import { DisplayElementBuilder as build } from '../convert/displayElementBuilder.ts'
import { openDocument } from '../convert/openDocument.ts'
import { ReadOnlyContent } from './ReadOnlyContent.ts'

type Element = ReturnType<typeof build.createText>
const show = (...elements: Element[]) =>
  mount(ReadOnlyContent, { doc: openDocument(build.createRoot([build.createBlock(elements)])) })
const press = async (element: HTMLElement, event: Event) => {
  element.dispatchEvent(event)
  await nextTick()
}

test('reveals a spoiler with several formats as a whole, by mouse and by keyboard', async () => {
  const { root } = await show(
    build.createSpoiler([build.createText('The '), build.createBold([build.createText('butler')])]),
  )
  const spoilers = [...root.querySelectorAll<HTMLElement>('.spoiler')]
  expect(spoilers).toHaveLength(1)
  const [spoiler] = spoilers as [HTMLElement]
  expect({ ...spoiler.dataset, title: spoiler.title, role: spoiler.role }).toMatchObject({
    state: 'hidden',
    title: 'Show Spoiler',
  })
  await press(spoiler, new MouseEvent('click', { bubbles: true }))
  expect(spoiler.dataset.state).toBe('visible')
  expect(spoiler.getAttribute('role')).toBeNull()
  await press(spoiler, new MouseEvent('click', { bubbles: true }))
  await press(spoiler, new KeyboardEvent('keydown', { key: 'Enter' }))
  expect(spoiler.dataset.state).toBe('visible')
})

test('opens a toggle list', async () => {
  const { find } = await show(
    build.createDetails([build.createText('More')], [build.createBlock([build.createText('Hidden')])]),
  )
  const isShown = () => find('.de-details-content')!.style.display !== 'none'
  expect(isShown()).toBe(false)
  await press(find('button')!, new MouseEvent('click'))
  expect(isShown()).toBe(true)
})

test('renders hostile content without unsafe links, pictures, styles or HTML', async () => {
  let marked = build.createText('deep')
  for (let depth = 0; depth < 250; depth++) marked = build.createBold([build.createItalic([marked])])
  const { find, root } = await show(
    build.createLink('javascript:alert(1)', 'link'),
    marked,
    build.createFont('x; background: url(https://spy.example)', [build.createText('font')]),
    build.createText('<img src=x onerror=alert(1)>'),
    build.createImage('http://spy.example/a.png'),
  )
  expect(root.querySelectorAll('a, img[src]')).toHaveLength(0)
  expect(root.querySelectorAll('strong, em')).toHaveLength(2)
  expect(find('span[style]')!.style).toHaveLength(1)
  expect(root.textContent).toContain('linkdeepfont<img src=x onerror=alert(1)>')
})
