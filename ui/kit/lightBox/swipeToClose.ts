import { useSwipe } from '@vueuse/core'
import { type Ref, reactive } from 'vue'
import { LIGHT_BOX_SWIPE_CLOSE_DISTANCE as DISTANCE } from './zoom.ts'

/** In pixels. */
const THRESHOLD = 20

/** Whether a swipe is mostly vertical. Its lengths are the start position minus the current one. */
const isVertical = (x: number, y: number) => Math.abs(y) > 2 * Math.abs(x)

/** Returns the offset and opacity of the light box during a swipe. It fades out beyond the closing distance. */
function pulledDown(x: number, y: number) {
  const offset = isVertical(x, y) ? Math.max(0, -y) : 0
  return { offset, opacity: 2 - Math.max(offset, DISTANCE) / DISTANCE }
}
const isClosingSwipe = (x: number, y: number) => isVertical(x, y) && -y > DISTANCE

/** Closes the light box on a downward swipe, unless the picture is enlarged, since the swipe moves it then. */
export function useSwipeToClose(el: Readonly<Ref<HTMLElement | null>>, zoom: Readonly<Ref<number>>, close: () => void) {
  const state = reactive({ animate: true, offset: 0, opacity: 1 })
  const rest = { offset: 0, opacity: 1 }
  let frame = 0
  const { lengthX, lengthY } = useSwipe(el, {
    threshold: THRESHOLD,
    onSwipeStart() {
      state.animate = false
    },
    onSwipe() {
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() =>
        Object.assign(state, zoom.value === 1 ? pulledDown(lengthX.value, lengthY.value) : rest),
      )
    },
    onSwipeEnd() {
      cancelAnimationFrame(frame)
      if (zoom.value === 1 && isClosingSwipe(lengthX.value, lengthY.value)) close()
      else Object.assign(state, rest, { animate: true })
    },
  })
  return state
}
