import { defineComponent, h, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { mount } from '#ui/testing.ts'
import { useScrollControls } from './useScrollControls.ts'

/** Mounts a list of 200 pixels with content of this height. */
async function listOf(content: number) {
  let controls!: ReturnType<typeof useScrollControls>
  const List = defineComponent(() => {
    const el = ref<HTMLElement | null>(null)
    controls = useScrollControls(el)
    return () =>
      h('div', { ref: el, style: 'height: 200px; overflow: auto', onScroll: controls.onScroll }, [
        h('div', { style: `height: ${content}px` }),
      ])
  })
  const { el } = await mount(List)
  await vi.waitFor(() => expect(el.scrollHeight).toBe(Math.max(content, 200)))
  controls.measureEl()
  const after = async (scroll: () => unknown, position: number) => {
    scroll()
    await vi.waitFor(() => expect(el.scrollTop).toBe(position))
    controls.measureEl()
    expect(controls.canScrollBack.value).toBe(position > 0)
  }
  return { controls, after }
}

test('shows no buttons without overflow', async () => {
  const { controls } = await listOf(150)
  expect([controls.showScrollControls.value, controls.canScrollForward.value]).toEqual([false, false])
})

test('scrolls a slightly longer list from end to end', async () => {
  const { controls, after } = await listOf(300)
  expect([controls.showScrollControls.value, controls.canScrollBack.value]).toEqual([true, false])
  await after(controls.scrollForward, 100)
  expect(controls.canScrollForward.value).toBe(false)
  await after(controls.scrollBack, 0)
})

test('scrolls a long list by half of its visible height', async () => {
  const { controls, after } = await listOf(600)
  await after(controls.scrollForward, 100)
  await after(controls.scrollForward, 200)
  await after(controls.scrollBack, 100)
})
