import { useKeys } from '#ui/kit/base/useKeys.ts'
import { injectRenderingContext } from '../context.ts'
import { LOOK_TOOLS } from '../tools.ts'

/** Escape empties the selection, unless something is open. */
export function useCanvasKeyboardShortcuts() {
  const { unselectAll, useToolMode } = injectRenderingContext()
  const choices = LOOK_TOOLS.map(({ mode, keyboardShortcut }) => [`Mod+${keyboardShortcut}`, () => useToolMode(mode)])
  useKeys({ Escape: unselectAll, ...Object.fromEntries(choices) })
}
