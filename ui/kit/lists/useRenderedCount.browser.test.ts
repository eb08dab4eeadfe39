import { expect, test } from 'vitest'
import { h, ref, watch } from 'vue'
import { mount } from '#ui/testing.ts'
import { useRenderedCount } from './useRenderedCount.ts'

test('adds hundreds of entries over several frames, again after a search, but a single one at once', async () => {
  const total = ref(300)
  const steps: number[] = []
  const List = {
    setup() {
      const renderedCount = useRenderedCount(() => total.value)
      const shown = () => Math.min(renderedCount.value, total.value)
      watch(shown, count => steps.push(count), { immediate: true, flush: 'post' })
      return () => h('p', shown())
    },
  }
  const { find } = await mount(List)
  const count = () => Number(find('p')!.textContent)
  expect(count()).toBeLessThan(50)
  await expect.poll(count).toBe(300)
  expect(steps.length).toBeGreaterThan(5)

  total.value = 3
  await expect.poll(count).toBe(3)
  steps.length = 0
  total.value = 300
  await expect.poll(count).toBe(300)
  expect(steps[0]).toBeLessThan(50)

  steps.length = 0
  total.value = 301
  await expect.poll(count).toBe(301)
  expect(steps).toEqual([301])
})
