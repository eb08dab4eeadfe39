import { detectOverflow as measure, type Middleware } from '@floating-ui/dom'

/** Keeps a panel vertically inside the viewport, eight pixels from its edges. The top has priority over the bottom. */
export const detectOverflow: Middleware = {
  name: 'detectOverflow',
  async fn(state) {
    const { top, bottom } = await measure(state, { padding: 8 })
    if (top > 0) return { y: state.y + top }
    if (bottom > 0) return { y: state.y - bottom }
    return {}
  },
}
