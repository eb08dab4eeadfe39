/** Returns the number before "px", or 0 if there is none. */
export const parsePixels = (text: string) => Number.parseFloat(text) || 0

let insets: Record<'top' | 'right' | 'bottom' | 'left', number> | undefined

/** Returns the areas at the edges of the screen that the device keeps free, in pixels. They are read only once. */
export function useSafeArea() {
  const style = getComputedStyle(document.documentElement)
  const inset = (edge: string) => parsePixels(style.getPropertyValue(`--safe-area-${edge}`))
  insets ??= { top: inset('top'), right: inset('right'), bottom: inset('bottom'), left: inset('left') }
  return insets
}
