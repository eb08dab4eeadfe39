import { join } from 'node:path'
import type { Platform } from '../platform.ts'

/** Folder with the error box's page. It has to be served from the shell's own origin. */
export const errorBoxFolder = join(import.meta.dirname, 'errorBox')

/** Shows an error in a small window of its own, and returns when it is closed. */
export async function showErrorBox(platform: Pick<Platform, 'open'>, origin: string, title: string, text: string) {
  const window = await platform.open({
    url: `${origin}/errorBox.html`,
    width: 560,
    height: 340,
    minWidth: 320,
    minHeight: 200,
    bridges: { errorBox: { read: () => ({ title, text }), close: () => window.destroy() } },
  })
  await new Promise<void>(resolve => window.on('closed', resolve))
}
