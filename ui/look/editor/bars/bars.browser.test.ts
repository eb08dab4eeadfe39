import '#ui/styles/index.css'
import { h } from 'vue'
import { expect, test, vi } from 'vitest'
import * as P from '#protocol'
import OverlayLayer from '#ui/kit/overlay/OverlayLayer.vue'
import { mount } from '#ui/testing.ts'
import TorvelSurface from '../../TorvelSurface.vue'
import { percentage } from '../../values/units.ts'
import { provideRenderingContext, type Rendering } from '../context.ts'

async function open() {
  let rendering!: Rendering
  const { find } = await mount({
    setup() {
      const rootDisplay = new P.Look.Display({ width: percentage(100), height: percentage(100) })
      rendering = provideRenderingContext({ rootDisplay })
      const surface = () => h(TorvelSurface, { editable: false })
      return () => [h('div', { style: 'width: 400px; height: 400px' }, surface()), h(OverlayLayer)]
    },
  })
  const button = (name: string) => find<HTMLButtonElement>(`button[aria-label="${name}"]`)
  const level = () => find('.zoom-widget__reset')?.textContent?.trim()
  return { rendering, button, find, level }
}

test('the zoom bar shows the current zoom, and resets zoom and position', async () => {
  const { rendering, button, level } = await open()
  const { camera } = rendering
  expect([level(), button('Reset Zoom and Panning')]).toEqual(['1', null])
  camera.value.applyCoordinateDeltaToPosition({ deltaX: 20, deltaY: 0 })
  await vi.waitFor(() => expect(button('Reset Zoom and Panning')).not.toBeNull())
  camera.value.setZoom(1.2)
  await vi.waitFor(() => expect(level()).toBe('1.2'))
  button('Zoom In')!.click()
  await vi.waitFor(() => expect(level()).toBe('1.5'))
  button('Reset Zoom and Panning')!.click()
  await vi.waitFor(() => expect([level(), button('Reset Zoom and Panning')]).toEqual(['1', null]))
  expect([camera.value.zoom, camera.value.position]).toEqual([1, { x: 0, y: 0 }])
})

test('applies and stores grid settings immediately', async () => {
  const { rendering, button, find } = await open()
  button('Grid Settings')!.click()
  const grid = await vi.waitFor(() => find('[role=switch]') ?? Promise.reject(new Error('not open')))
  grid.click()
  expect(rendering.snappingGrid.value.usingGrid).toBe(false)
  await vi.waitFor(() => expect(localStorage.getItem('_mir-snapping-grid')).toContain('"usingGrid":false'))
  grid.click()
  await vi.waitFor(() => expect(localStorage.getItem('_mir-snapping-grid')).toContain('"usingGrid":true'))
})
