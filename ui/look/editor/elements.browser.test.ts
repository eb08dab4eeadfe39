import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, nextTick, shallowRef } from 'vue'
import { useElementSize } from './elements.ts'

it('tracks the size of an element, including its border and padding', async () => {
  const scope = effectScope()
  const box = document.body.appendChild(document.createElement('div'))
  box.style.cssText = 'width: 100px; height: 50px; padding: 5px'
  onTestFinished(() => {
    scope.stop()
    box.remove()
  })
  const element = shallowRef<HTMLElement | null>(null)
  const { width, height } = scope.run(() => useElementSize(element))!
  const size = () => [width.value, height.value]
  expect(size()).toEqual([0, 0])
  element.value = box
  await nextTick()
  expect(size()).toEqual([110, 60])
  box.style.width = '200px'
  await vi.waitFor(() => expect(size()).toEqual([210, 60]))
  element.value = null
  await nextTick()
  expect(size()).toEqual([0, 0])
})
