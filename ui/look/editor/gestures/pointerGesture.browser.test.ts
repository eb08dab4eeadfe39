import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { usePointerGesture } from './pointerGesture.ts'

it('tracks a pointer from its press to its release', async () => {
  const seen: string[] = []
  const see = ({ type, clientX }: PointerEvent) => void seen.push(`${type} ${clientX}`)
  const scope = effectScope()
  const { isDoingGesture, onPointerDown } = scope.run(() =>
    usePointerGesture<[boolean?]>({
      onPointerDown: (_, allowed = true) => allowed,
      onPointerMove: see,
      onPointerUp: see,
    }),
  )!
  const event = (type: string, clientX: number) => new PointerEvent(type, { clientX, pointerId: 1, bubbles: true })
  const send = (type: string, clientX: number) => document.body.dispatchEvent(event(type, clientX))
  const frame = () => new Promise(requestAnimationFrame)
  const start = (allowed?: boolean) => onPointerDown(event('pointerdown', 0), allowed)

  start(false)
  expect(isDoingGesture.value).toBe(false)
  start()
  expect(isDoingGesture.value).toBe(true)
  send('pointermove', 1)
  await frame()
  const leaving = { pointerId: 1, bubbles: true, relatedTarget: document.body }
  document.body.dispatchEvent(new PointerEvent('pointerout', leaving))
  send('pointermove', 2)
  send('pointerup', 3)
  send('pointermove', 4)
  await frame()
  expect(seen).toEqual(['pointermove 1', 'pointermove 2', 'pointerup 3'])
  expect(isDoingGesture.value).toBe(false)

  start()
  scope.stop()
  send('pointerup', 5)
  expect([seen.length, isDoingGesture.value]).toEqual([3, false])
})
