import { h } from 'vue'
import { expect, vi } from 'vitest'
import * as P from '#protocol'
import { mount } from '#ui/testing.ts'
import { provideRenderingContext, type Rendering } from './editor/context.ts'
import TorvelSurface from './TorvelSurface.vue'
import { percentage, pixels } from './values/units.ts'

/** Creates a plain box. Its position is in pixels, relative to its parent. */
export const box = (x: number, y: number, width = 100, height = 100, children: P.Look.Element[] = []) =>
  P.Look.Element.Display(
    new P.Look.Display({
      ...{ x: pixels(x), y: pixels(y), width: pixels(width), height: pixels(height) },
      elements: new P.Look.Elements(children),
    }),
  )

/** Shows boxes on an area that is 500 pixels high and as wide as the page, until the end of the test. */
export async function showLook(...elements: P.Look.Element[]) {
  const rootDisplay = new P.Look.Display({
    width: percentage(100),
    height: percentage(100),
    elements: new P.Look.Elements(elements),
  })
  let rendering!: Rendering
  const Look = {
    setup() {
      rendering = provideRenderingContext({ rootDisplay })
      return () => h('div', { style: 'height: 500px' }, h(TorvelSurface, { editable: true }))
    },
  }
  const { find } = await mount(Look)
  /** Waits until all changes are drawn. */
  const drawn = () => vi.waitFor(() => expect(rendering.needsRender.value).toBe(false))
  await drawn()
  return {
    area: find('.torvel-renderer')!,
    boxes: () => rendering.rootNode.value!.getChildNodes(rendering.sceneGraph),
    drawn,
    rendering,
  }
}
