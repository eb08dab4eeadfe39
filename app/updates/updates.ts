/** Keeps the program up to date: a check at the start and every 5 minutes, and a newer version as soon as it is there. */
import { askForRestart, hasLauncher, runningVersion, versionsBeside } from './launched.ts'
import { Updater } from './updater.ts'

const PERIOD = 1000 * 60 * 5
/** How often the page is asked again whether it can be closed, in ms. */
const PAUSE = 5000

interface UpdateOptions {
  /** Where releases are offered; left out, the program keeps its version. */
  feed?: string
  publicKey: string
  /** False while something typed would be lost. */
  mayRestart(): Promise<boolean>
  showNotice(title: string, text: string): Promise<void>
  /** Returns when the box is closed. */
  showError(title: string, text: string): Promise<void>
  quit(): Promise<void>
}

/** A pause that doesn't keep the program from ending. */
const pause = (duration: number) => new Promise(over => setTimeout(over, duration).unref())

/** Shows one box at a time, and the same error not again until a check has succeeded. */
function errorBoxes(showError: UpdateOptions['showError']) {
  const shown = new Set<string>()
  let last = Promise.resolve()
  return {
    show(error: unknown) {
      const name = String(error)
      if (shown.has(name)) return
      shown.add(name)
      console.error('The update failed:', error)
      const text = error instanceof Error && error.stack ? error.stack : String(error ?? 'unknown')
      last = last.then(() => showError('Error: ', text)).catch(console.error)
    },
    forget: () => shown.clear(),
  }
}

export function startUpdates({ feed, mayRestart, showNotice, showError, quit, publicKey }: UpdateOptions) {
  if (!feed) {
    console.log('No update feed is set: this version stays.')
    return
  }
  const updater = new Updater({ feed, publicKey, version: runningVersion(), versions: versionsBeside() })
  const boxes = errorBoxes(showError)
  let installing = false

  async function installUpdate() {
    await new Promise(setImmediate)
    await askForRestart()
    await quit()
  }

  /** A user who quits first has the new version at the next start. */
  async function installWhenAllowed() {
    if (installing) return
    if (!hasLauncher()) return console.log('The new version runs from the next start on.')
    installing = true
    while (!(await mayRestart().catch(() => false))) await pause(PAUSE)
    await installUpdate()
  }

  updater.on('checking', () => console.log('CHECKING FOR UPDATE', Date.now()))
  updater.on('available', version => {
    console.log('UPDATE AVAILABLE', Date.now())
    showNotice('Mirevo', `Version ${version} is on its way and starts by itself.`).catch(console.error)
  })
  updater.on('notAvailable', () => {
    console.log('UPDATE NOT AVAILABLE', Date.now())
    boxes.forget()
  })
  updater.on('downloaded', () => {
    console.log('AUTO UPDATE DOWNLOADED', Date.now())
    boxes.forget()
    void installWhenAllowed()
  })
  updater.on('error', boxes.show)

  async function keepChecking() {
    for (;;) {
      await updater.check()
      await pause(PERIOD)
    }
  }
  void keepChecking()
}
