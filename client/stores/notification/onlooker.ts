/** Nobody sees what a hidden page shows. */
export const isPageHidden = () => globalThis.document?.visibilityState === 'hidden'

const SIGNS = ['keydown', 'pointerdown', 'pointermove', 'visibilitychange', 'wheel']

/** Calls back once, as soon as somebody does something at the page or has it in view again. */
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
