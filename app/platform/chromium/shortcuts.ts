import { afterPage } from './menu/afterPage.ts'
import type { PageScript } from './pageScript.ts'

/** Blocked browser shortcuts, which would open new windows or the browser's own lists and tools. */
const blocked = [
  ...['Ctrl+N', 'Ctrl+T', 'Ctrl+Shift+N', 'Ctrl+Shift+T', 'Ctrl+O', 'Ctrl+S', 'Ctrl+P', 'Ctrl+Shift+P', 'Ctrl+U'],
  ...['Ctrl+H', 'Ctrl+J', 'Ctrl+Shift+O', 'Ctrl+Shift+Delete', 'Shift+Escape', 'F1'],
]

const uses = { afterPage }

/**
 * Blocks these shortcuts, unless the page handles them itself. Reload, developer tools, search and zoom stay available.
 */
export const shortcutsScript: PageScript<string[]> = {
  run(_ask, keys, { afterPage }: typeof uses) {
    const isMac = /Mac/.test(navigator.platform)
    // On a Mac, Cmd+H hides the program and Cmd+Y opens the history.
    const taken = isMac ? keys.map(name => name.replace('+H', '+Y')) : keys
    afterPage('keydown', event => {
      const held = [(isMac ? event.metaKey : event.ctrlKey) && 'Ctrl', event.altKey && 'Alt', event.shiftKey && 'Shift']
      // The browser matches shortcuts by this code, which is a Latin letter on every keyboard.
      const { keyCode } = event
      const key = keyCode >= 65 && keyCode <= 90 ? String.fromCharCode(keyCode) : event.key
      if (taken.includes([...held, key].filter(Boolean).join('+'))) event.preventDefault()
    })
  },
  uses,
  data: blocked,
}
