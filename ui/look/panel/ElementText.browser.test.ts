import '#ui/styles/index.css'
import { h, nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import * as P from '#protocol'
import { LookElementBuilder as build } from '#ui/editor/convert/lookElementBuilder.ts'
import { mount } from '#ui/testing.ts'
import ToolsWidget from '../editor/bars/ToolsWidget.vue'
import { provideRenderingContext, type Rendering } from '../editor/context.ts'
import { ToolMode } from '../values/kinds.ts'
import ElementText from './ElementText.vue'

const box = (...elements: P.Look.Element[]) =>
  P.Look.Element.Display(new P.Look.Display({ elements: new P.Look.Elements(elements) }))
const line = (text: string) => build.createBlock([build.createText(text)])

/** Mounts the text tab and the tools, with two boxes: one that contains texts and a box, and an empty one. */
async function open() {
  let rendering!: Rendering
  const written = box(line('Hello'), build.createDetails([build.createText('More')], []), box())
  const empty = box()
  const rootDisplay = new P.Look.Display({ elements: new P.Look.Elements([written, empty]) })
  const { find } = await mount({
    setup() {
      rendering = provideRenderingContext({ rootDisplay })
      return () => [h(ToolsWidget), h(ElementText)]
    },
  })
  const nodeOf = (element: P.Look.Element) =>
    [...rendering.sceneGraph.nodeMap.values()].find(n => n.element === element)!
  async function select(element: P.Look.Element) {
    const last = find('.tiptap')
    rendering.unselectAll()
    rendering.selectNode(nodeOf(element))
    return vi.waitFor(() => {
      const text = find('.tiptap')
      if (!text || text === last) throw new Error('No text is shown yet.')
      return text
    })
  }
  const textOf = (element: P.Look.Element) =>
    JSON.stringify((element.value as P.Look.Display).elements)
      .match(/"(Hello|typed)[^"]*"/g)
      ?.join()
  return { written, empty, rendering, find, select, textOf }
}

test('saves a text to its own box when another one is selected, and selecting alone changes nothing', async () => {
  const { written, empty, rendering, select, textOf } = await open()
  const before = rendering.edits.value
  expect((await select(written)).textContent).toContain('Hello')
  await userEvent.click(await select(empty))
  await new Promise(done => setTimeout(done, 300))
  expect(rendering.edits.value).toBe(before)

  await userEvent.keyboard('typed')
  expect((await select(written)).textContent).toContain('Hello')
  expect([textOf(written), textOf(empty)]).toEqual(['"Hello"', '"typed"'])
  expect((await select(empty)).textContent).toBe('typed')
})

test('saves a text while the user is typing, but not to a deleted box', async () => {
  const { empty, rendering, select, textOf } = await open()
  const text = await select(empty)
  await userEvent.click(text)
  await userEvent.keyboard('typed')
  await vi.waitFor(() => expect(textOf(empty)).toBe('"typed"'))
  await userEvent.keyboard(' more')
  const [node] = rendering.selectedNodes.value
  rendering.deleteNode(node!.nodeId)
  await nextTick()
  expect(text.isConnected).toBe(false)
})

test('Escape leaves the text first and then unselects the box, and tool shortcuts work in the text', async () => {
  const { empty, rendering, select, find } = await open()
  await userEvent.click(await select(empty))
  await userEvent.keyboard('{Control>}3{/Control}')
  expect(rendering.toolMode.value).toBe(ToolMode.Move)
  await userEvent.keyboard('{Escape}')
  await vi.waitFor(() => expect(document.activeElement).toBe(document.body))
  expect(find('.tiptap')).not.toBeNull()
  await userEvent.keyboard('{Escape}')
  expect(rendering.selectedNodes.value).toEqual([])
})

test('typing over a whole heading keeps its size', async () => {
  const { empty, select } = await open()
  const text = await select(empty)
  await userEvent.click(text)
  await userEvent.keyboard('# Old{Control>}a{/Control}New')
  expect(text.innerHTML).toBe('<h1>New</h1>')
})
