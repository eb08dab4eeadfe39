/** The number before "px", else 0. */
export const parsePixels = (text: string) => Number.parseFloat(text) || 0

let insets: Record<'top' | 'right' | 'bottom' | 'left', number> | undefined

/** What the device keeps free at the edges of the screen, in pixels; read once. */
export function useSafeArea() {
  const style = getComputedStyle(document.documentElement)
  const inset = (edge: string) => parsePixels(style.getPropertyValue(`--safe-area-${edge}`))
  insets ??= { top: inset('top'), right: inset('right'), bottom: inset('bottom'), left: inset('left') }
  return insets
}
