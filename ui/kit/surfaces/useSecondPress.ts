import { createSharedComposable, useEventListener } from '@vueuse/core'

const DOUBLE_CLICK = 250

/** Tells whether a press is the second of a double click. That one is meant for what the first has closed. */
export const useSecondPress = createSharedComposable(() => {
  let latest = -Infinity
  let previous = -Infinity
  useEventListener(
    window,
    'pointerdown',
    ({ timeStamp }) => {
      previous = latest
      latest = timeStamp
    },
    { capture: true },
  )
  return () => latest - previous < DOUBLE_CLICK
})
