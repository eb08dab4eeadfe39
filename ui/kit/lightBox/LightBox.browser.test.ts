import '#ui/styles/index.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import { useAppLayoutStore } from '../base/appLayout.ts'
import OverlayLayer from '../overlay/OverlayLayer.vue'
import LightBox from './LightBox.vue'

async function drawPicture() {
  const canvas = Object.assign(document.createElement('canvas'), { width: 600, height: 400 })
  canvas.getContext('2d')!.fillRect(0, 0, 600, 400)
  const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
  return new File([blob!], 'black.png', { type: 'image/png' })
}

async function openLightBox(pictures: File[]) {
  await page.viewport(1000, 700)
  const shown = await mount(OverlayLayer)
  const layout = useAppLayoutStore()
  layout.setOverlay(LightBox, { assets: pictures })
  await expect
    .poll(() => shown.find('.light-box .swiper-slide-active .light-box-image__image')?.clientWidth)
    .toBeTruthy()
  const el = shown.find('.light-box')!
  const isOpen = () => layout.getOverlays().length > 0
  return { ...shown, el, isOpen, image: () => shown.find('.swiper-slide-active .light-box-image__image')! }
}

/** Drags with one finger, and returns a function that lifts it. */
async function pull(el: HTMLElement, x: number, y: number) {
  const touch = (type: string, clientX: number, clientY: number) => {
    const touches = [new Touch({ identifier: 1, target: el, clientX, clientY })]
    el.dispatchEvent(new TouchEvent(type, { touches: type === 'touchend' ? [] : touches, bubbles: true }))
  }
  touch('touchstart', 300, 300)
  touch('touchmove', 300 + x, 300 + y)
  await new Promise(requestAnimationFrame)
  await new Promise(requestAnimationFrame)
  return () => touch('touchend', 300 + x, 300 + y)
}

test('zooms up to 500% by wheel, and back with a transition by button', async () => {
  const { el, find, image } = await openLightBox([await drawPicture()])
  expect(find('.light-box__nav-wrapper')).toBeNull()
  const turn = async (deltaY: number, times: number) => {
    for (let i = 0; i < times; i++)
      image().dispatchEvent(new WheelEvent('wheel', { deltaY, bubbles: true, cancelable: true }))
    await expect.poll(() => el.querySelector('.light-box-image--no-zoom-transition')).toBeNull()
  }
  const level = () => find('.light-box__zoom-level')?.textContent
  await turn(100, 1)
  expect(level()).toBeUndefined()
  await turn(-100, 5)
  expect(level()).toBe('125%')
  await turn(-100, 100)
  expect(level()).toBe('500%')

  const letGo = await pull(el, 0, 150)
  expect(el.style.transform).toBe('translateY(0px)')
  letGo()
  await userEvent.click(find('[aria-label="Zoom Out"]')!)
  expect(getComputedStyle(image()).transitionDuration).toBe('0.3s')
  await expect.poll(level).toBeUndefined()
})

test('switches between pictures with the arrow keys, even if one fails to load', async () => {
  const broken = new File(['no picture'], 'broken.png', { type: 'image/png' })
  const { find, isOpen } = await openLightBox([await drawPicture(), broken])
  const next = () => find<HTMLButtonElement>('.light-box__nav--right')!
  await expect.poll(() => find('.light-box')!.textContent).toContain('This image was not able to be loaded.')
  await userEvent.keyboard('{ArrowRight}')
  await expect.poll(() => next().disabled).toBe(true)
  await userEvent.keyboard('{ArrowRight}{ArrowLeft}')
  await expect.poll(() => next().disabled).toBe(false)
  await userEvent.keyboard('{Escape}')
  await expect.poll(isOpen).toBe(false)
})

test('closes when it is swiped down far enough', async () => {
  const { el, isOpen } = await openLightBox([await drawPicture()])
  const letGo = await pull(el, 10, 80)
  expect([el.style.transform, el.style.opacity]).toEqual(['translateY(80px)', '1'])
  letGo()
  await expect.poll(() => el.style.transform).toBe('translateY(0px)')

  const letGoFar = await pull(el, 10, 150)
  expect([el.style.transform, el.style.opacity]).toEqual(['translateY(150px)', '0.5'])
  letGoFar()
  await expect.poll(isOpen).toBe(false)
})
