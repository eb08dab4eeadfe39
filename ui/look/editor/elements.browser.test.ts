import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, type EffectScope, nextTick, shallowRef } from 'vue'
import { useElementSize } from './elements.ts'
import { usePointerGesture } from './gestures/pointerGesture.ts'

let scope: EffectScope
let box: HTMLElement
beforeEach(() => {
  scope = effectScope()
  box = document.createElement('div')
  box.style.cssText = 'width: 100px; height: 50px; padding: 5px'
  document.body.append(box)
})
afterEach(() => {
  scope.stop()
  box.remove()
})

it('tracks the size of an element, including its border and padding', async () => {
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

it('tracks a pointer from its press to its release', async () => {
  const seen: string[] = []
  const see = ({ type, clientX }: PointerEvent) => void seen.push(`${type} ${clientX}`)
  const { isDoingGesture, onPointerDown } = scope.run(() =>
    usePointerGesture<[boolean?]>({
      onPointerDown: (_, allowed = true) => allowed,
      onPointerMove: see,
      onPointerUp: see,
    }),
  )!
  const event = (type: string, clientX: number) => new PointerEvent(type, { clientX, pointerId: 1, bubbles: true })
  const frame = () => new Promise(requestAnimationFrame)
  const start = (allowed?: boolean) => onPointerDown(event('pointerdown', 0), allowed)

  start(false)
  expect(isDoingGesture.value).toBe(false)
  start()
  expect(isDoingGesture.value).toBe(true)
  box.dispatchEvent(event('pointermove', 1))
  await frame()
  box.dispatchEvent(new PointerEvent('pointerout', { pointerId: 1, bubbles: true, relatedTarget: document.body }))
  box.dispatchEvent(event('pointermove', 2))
  box.dispatchEvent(event('pointerup', 3))
  box.dispatchEvent(event('pointermove', 4))
  await frame()
  expect(seen).toEqual(['pointermove 1', 'pointermove 2', 'pointerup 3'])
  expect(isDoingGesture.value).toBe(false)

  start()
  scope.stop()
  box.dispatchEvent(event('pointerup', 5))
  expect([seen.length, isDoingGesture.value]).toEqual([3, false])
})
