import { defineComponent, h, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { mount } from '#ui/testing.ts'
import { useScrollControls } from './useScrollControls.ts'

/** A list of 200 pixels with so much in it. */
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

test('what fits needs no buttons', async () => {
  const { controls } = await listOf(150)
  expect([controls.showScrollControls.value, controls.canScrollForward.value]).toEqual([false, false])
})

test('a somewhat longer list goes from end to end', async () => {
  const { controls, after } = await listOf(300)
  expect([controls.showScrollControls.value, controls.canScrollBack.value]).toEqual([true, false])
  await after(controls.scrollForward, 100)
  expect(controls.canScrollForward.value).toBe(false)
  await after(controls.scrollBack, 0)
})

test('a long list goes by half of what is seen', async () => {
  const { controls, after } = await listOf(600)
  await after(controls.scrollForward, 100)
  await after(controls.scrollForward, 200)
  await after(controls.scrollBack, 100)
})
