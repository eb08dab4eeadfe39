import { expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent, h, nextTick } from 'vue'
import { eventBus } from '#ui/kit/base/eventBus.ts'
import { SOFT_KEYBOARD_LAYER_ID } from '#ui/kit/base/layers.ts'
import { provideSoftKeyboardContext } from '#ui/kit/platform/softKeyboard.ts'
import { mount } from '../../testing.ts'
import SoftKeyboardPositioner from './SoftKeyboardPositioner.vue'

test('places its content above the estimated keyboard height, then above the real one', async () => {
  vi.useFakeTimers()
  const viewport = Object.assign(new EventTarget(), { height: innerHeight })
  vi.stubGlobal('visualViewport', viewport)
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: false }))
  const layer = document.createElement('div')
  layer.id = SOFT_KEYBOARD_LAYER_ID
  document.body.append(layer)
  onTestFinished(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
    layer.remove()
  })
  const Page = defineComponent({
    props: { active: Boolean },
    setup(props) {
      provideSoftKeyboardContext()
      const slots = { default: ({ bottomSpacing }: { bottomSpacing: string }) => bottomSpacing }
      return () => h(SoftKeyboardPositioner, { active: props.active }, slots)
    },
  })
  const { set } = await mount(Page, { active: true })
  const resized = async (height: number) => {
    viewport.height = height
    viewport.dispatchEvent(new Event('resize'))
    await nextTick()
    return layer.textContent
  }
  expect(layer.textContent).toBe('0px')
  await vi.advanceTimersByTimeAsync(20)
  expect(layer.textContent).toBe('300px')
  expect(await resized(innerHeight - 50)).toBe('300px')
  expect(await resized(innerHeight - 250)).toBe('250px')
  eventBus.emit('KEYBOARD_DID_SHOW', { keyboardHeight: 280 })
  expect(await resized(innerHeight - 250)).toBe('280px')
  await set({ active: false })
  expect(await resized(innerHeight - 250)).toBe('0px')
})
