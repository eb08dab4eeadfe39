import { onLongPress, type MaybeElementRef } from '@vueuse/core'
import { getHapticsManager, hapticsNoop } from '#ui/kit/platform/haptics.ts'

/** Calls `handler` on a long press, with haptic feedback where the device supports it. */
export function useLongPress(
  target: MaybeElementRef,
  handler: (event: PointerEvent) => void,
  { delayInMS = 500 }: { delayInMS?: number } = {},
) {
  return onLongPress(
    target,
    event => {
      getHapticsManager()?.doMediumImpact().catch(hapticsNoop)
      handler(event)
    },
    { delay: delayInMS },
  )
}
