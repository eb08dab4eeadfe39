import '#ui/styles/index.css'
import { h } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import * as P from '#protocol'
import { mount } from '#ui/testing.ts'
import TorvelSurface from '../../TorvelSurface.vue'
import { InputKind } from '../../values/kinds.ts'
import { percentage, pixels } from '../../values/units.ts'
import { provideRenderingContext, type Rendering } from '../context.ts'

/** In narrow windows, menus are drawers. */
beforeEach(() => page.viewport(1200, 800))

const box = (at: number, size: number, ...elements: P.Look.Element[]) =>
  P.Look.Element.Display(
    new P.Look.Display({
      x: pixels(at),
      y: pixels(at),
      width: pixels(size),
      height: pixels(size),
      elements: new P.Look.Elements(elements),
    }),
  )

/** Mounts the canvases with their toolbars, and a box at 100, 100 that contains another one. */
async function open() {
  let rendering!: Rendering
  const [inner, sibling] = [box(20, 60), box(300, 40)]
  const outer = box(100, 150, inner)
  const elements = new P.Look.Elements([outer, sibling])
  const { find, root } = await mount({
    setup() {
      rendering = provideRenderingContext({
        rootDisplay: new P.Look.Display({ width: percentage(100), height: percentage(100), elements }),
      })
      return () => h('div', { style: 'width: 600px; height: 500px' }, h(TorvelSurface, { editable: true }))
    },
  })
  await vi.waitFor(() => expect(rendering.drawnFrames.value).toBeGreaterThan(0))
  const nodeOf = (element: P.Look.Element) =>
    [...rendering.sceneGraph.nodeMap.values()].find(node => node.element === element)!
  const button = (name: string) =>
    vi.waitFor(() => {
      const all = [...root.querySelectorAll<HTMLElement>('button, [role=menuitem]')]
      const found = all.find(each => (each.ariaLabel ?? each.textContent).trim() === name)
      if (!found) throw new Error(`There is no "${name}".`)
      return found
    })
  const press = async (name: string) => (await button(name)).click()
  const openMenu = (x: number, y: number) =>
    userEvent.click(find('.torvel-renderer')!, { button: 'right', position: { x, y } })
  async function choose(name: string) {
    await press(name)
    await vi.waitFor(() => expect(find('[role=menu]')).toBeNull())
  }
  return { rendering, elements, outer, inner, sibling, nodeOf, find, button, press, openMenu, choose }
}

test('copies a box with its children, drawn shapes and inputs, and pastes it more than once', async () => {
  const { rendering, elements, outer, inner, nodeOf, openMenu, choose } = await open()
  nodeOf(outer).svgPath = 'M0 0L150 0L0 150Z'
  nodeOf(inner).inputState = { kind: InputKind.Toggle, isFocused: true, value: true }
  await openMenu(110, 200)
  await choose('Copy Element')
  nodeOf(inner).inputState = null
  for (const x of [450, 150]) {
    await openMenu(x, 400)
    await choose('Paste Element')
    const [copy] = rendering.selectedNodes.value
    expect(copy!.element).toBe(elements.values.at(-1))
    expect([copy!.display?.x, copy!.svgPath]).toEqual([pixels(x - 50), 'M0 0L150 0L0 150Z'])
    expect(copy!.getChildNodes(rendering.sceneGraph).map(node => node.inputState)).toEqual([
      { kind: InputKind.Toggle, isFocused: false, value: true },
    ])
  }
})

test('boxes can be moved forward or backward only if there is another box in that direction', async () => {
  const { openMenu, button, choose } = await open()
  const places = { outer: [110, 200], sibling: [320, 320], inner: [150, 150], ground: [500, 100] } as const
  async function waysOf(box: keyof typeof places) {
    const [x, y] = places[box]
    await openMenu(x, y)
    const entries = [await button('Bring Element Forward'), await button('Send Element Backward')]
    const ways = entries.map(entry => !entry.hasAttribute('data-disabled'))
    await choose('Copy Element')
    return ways
  }
  expect([await waysOf('outer'), await waysOf('sibling')]).toEqual([
    [true, false],
    [false, true],
  ])
  expect([await waysOf('inner'), await waysOf('ground')]).toEqual([
    [false, false],
    [false, false],
  ])
  await openMenu(...places.outer)
  await choose('Bring Element Forward')
  expect(await waysOf('outer')).toEqual([false, true])
})

test('the toolbar follows and aligns its box, and Escape closes its menu before it unselects the box', async () => {
  const { rendering, elements, sibling, nodeOf, find, press } = await open()
  rendering.selectNode(nodeOf(sibling))
  const barEnd = () => find('.node-tooltip')!.getBoundingClientRect().bottom
  const top = find('.torvel-renderer')!.getBoundingClientRect().top
  await vi.waitFor(() => expect(barEnd()).toBeCloseTo(top + 260, 0))
  await press('Align Element')
  await press('Align to Bottom')
  expect((sibling.value as P.Look.Display).y).toEqual(pixels(460))
  await vi.waitFor(() => expect(barEnd()).toBeCloseTo(top + 420, 0))

  await userEvent.keyboard('{Escape}')
  expect([find('.alignment-menu'), rendering.selectedNodes.value.length]).toEqual([null, 1])
  await press('Delete')
  expect(elements.values).not.toContain(sibling)
  await vi.waitFor(() => expect(find('.node-tooltip')).toBeNull())
})

test('the toolbar of a box that extends beyond the canvas covers no other buttons', async () => {
  const { rendering, sibling, nodeOf, find } = await open()
  const node = nodeOf(sibling)
  rendering.change(node, () => {
    node.setX(pixels(300))
    node.setY(pixels(95))
    node.setWidth(pixels(700))
  })
  rendering.selectNode(node)
  const bar = await vi.waitFor(() => find('.node-tooltip') ?? Promise.reject(new Error('not there')))
  const zoomEnd = find('.zoom-widget')!.getBoundingClientRect().bottom
  await vi.waitFor(() => expect(bar.getBoundingClientRect().top).toBeGreaterThanOrEqual(zoomEnd))
})
