import { readFileSync } from 'node:fs'
import type { Session } from '../devtools.ts'
import type { Ask, PageScript } from '../pageScript.ts'
import { afterPage } from './afterPage.ts'
import { type Edit, edits } from './edits.ts'
import { entriesFor } from './entries.ts'
import { makeMenu } from './makeMenu.ts'
import { readPicture } from './pictures.ts'

const style = readFileSync(new URL('menu.css', import.meta.url), 'utf8')

const uses = { afterPage, entriesFor, makeMenu }

/** Replaces the browser's context menu with our own, unless the page shows its own menu. */
export function menuScript(page: Session): PageScript {
  return {
    run: listen,
    uses,
    data: { edits, style },
    requests: {
      edit: (name: Edit) => pressKeys(page, name),
      picture: (address: string, title: string) => readPicture(page, address, title),
    },
  }
}

function listen(
  ask: Ask,
  data: { edits: typeof edits; style: string },
  { afterPage, entriesFor, makeMenu }: typeof uses,
) {
  const open = makeMenu(data.style)
  afterPage('contextmenu', event => {
    event.preventDefault()
    const groups = entriesFor(event.composedPath(), data.edits, ask)
    if (groups.length) open(groups, event.clientX, event.clientY)
  })
}

/** Presses the shortcut's keys in the page, so that a rich text editor can handle them. Otherwise the browser does. */
async function pressKeys(page: Session, name: Edit) {
  if (!Object.hasOwn(edits, name)) throw new Error(`Unknown text action: ${name}`)
  const { key, shift } = { shift: false, ...edits[name] }
  const letter = key.toUpperCase()
  const press = {
    key: shift ? letter : key,
    code: `Key${letter}`,
    windowsVirtualKeyCode: letter.charCodeAt(0),
    modifiers: (process.platform === 'darwin' ? 4 : 2) | (shift ? 8 : 0),
  }
  await page.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...press, commands: [name] })
  await page.send('Input.dispatchKeyEvent', { type: 'keyUp', ...press })
}
