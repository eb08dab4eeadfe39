import { detectOverflow as measure, type Middleware } from '@floating-ui/dom'

/** Keeps a panel inside the viewport vertically, eight pixels from its edges. What is too tall keeps its top visible. */
export const detectOverflow: Middleware = {
  name: 'detectOverflow',
  async fn(state) {
    const { top, bottom } = await measure(state, { padding: 8 })
    if (top > 0) return { y: state.y + top }
    if (bottom > 0) return { y: state.y - bottom }
    return {}
  },
}
