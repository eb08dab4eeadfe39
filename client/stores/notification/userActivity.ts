export const isPageHidden = () => globalThis.document?.visibilityState === 'hidden'

const ACTIVITY_EVENTS = ['keydown', 'pointerdown', 'pointermove', 'visibilitychange', 'wheel']

/** Calls the callback once, at the next user input or when the page becomes visible. */
export function onNextUserActivity(callback: () => void) {
  const controller = new AbortController()
  function onActivity() {
    if (isPageHidden()) return
    controller.abort()
    callback()
  }
  const { signal } = controller
  for (const type of ACTIVITY_EVENTS)
    globalThis.addEventListener?.(type, onActivity, { capture: true, passive: true, signal })
}
