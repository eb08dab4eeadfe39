export const isPageHidden = () => globalThis.document?.visibilityState === 'hidden'

const SIGNS = ['keydown', 'pointerdown', 'pointermove', 'visibilitychange', 'wheel']

/** Calls the callback once, at the next user input or when the page becomes visible. */
export function atNextSign(callback: () => void) {
  const heard = new AbortController()
  function onSign() {
    if (isPageHidden()) return
    heard.abort()
    callback()
  }
  const { signal } = heard
  for (const sign of SIGNS) globalThis.addEventListener?.(sign, onSign, { capture: true, passive: true, signal })
}
