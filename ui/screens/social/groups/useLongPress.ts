import { onLongPress, type MaybeElementRef } from '@vueuse/core'
import { getHapticsManager, hapticsNoop } from '#ui/kit/platform/haptics.ts'

/** A press that lasts; the device answers it with a tap where it can. */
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
