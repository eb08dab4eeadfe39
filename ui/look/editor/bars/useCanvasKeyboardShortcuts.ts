import { useKeys } from '#ui/kit/base/useKeys.ts'
import { injectRenderingContext } from '../context.ts'
import { LOOK_TOOLS } from '../tools.ts'

/** Adds shortcuts for all tools. Escape clears the selection, unless an overlay is open. */
export function useCanvasKeyboardShortcuts() {
  const { unselectAll, useToolMode } = injectRenderingContext()
  const choices = LOOK_TOOLS.map(({ mode, keyboardShortcut }) => [`Mod+${keyboardShortcut}`, () => useToolMode(mode)])
  useKeys({ Escape: unselectAll, ...Object.fromEntries(choices) })
}
