import { createSharedComposable, useEventListener } from '@vueuse/core'

const DOUBLE_CLICK = 250
/** How far a hand moves between the two presses of a double click, in pixels. */
const TREMOR = 8

/** Tells whether a press is the second of a double click. That one is meant for what the first has closed. */
export const useSecondPress = createSharedComposable(() => {
  let latest: PointerEvent | undefined
  let isSecond = false
  useEventListener(
    window,
    'pointerdown',
    press => {
      isSecond =
        latest !== undefined &&
        press.timeStamp - latest.timeStamp < DOUBLE_CLICK &&
        Math.hypot(press.clientX - latest.clientX, press.clientY - latest.clientY) < TREMOR
      latest = press
    },
    { capture: true },
  )
  return () => isSecond
})
