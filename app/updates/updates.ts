/** Keeps the program up to date: checks for updates at the start and every 5 minutes, and restarts after a download. */
import { requestRestart, hasLauncher, runningVersion, downloadedVersionsFolder } from './launcherChannel.ts'
import { Updater } from './updater.ts'

const CHECK_INTERVAL = 1000 * 60 * 5
/** Delay before the page is asked again whether it can be closed, in milliseconds. */
const RETRY_DELAY = 5000

interface UpdateOptions {
  /** Address of the update feed. Without it, the program isn't updated. */
  feed?: string
  publicKey: string
  /** Returns false while a restart would discard unsaved input. */
  canRestart(): Promise<boolean>
  showNotification(title: string, text: string): Promise<void>
  /** Returns when the box is closed. */
  showError(title: string, text: string): Promise<void>
  quit(): Promise<void>
}

/** Waits without keeping the process alive. */
const pause = (duration: number) => new Promise(over => setTimeout(over, duration).unref())

/** Shows errors one at a time, and the same error only once until a check succeeds. */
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

export function startUpdates({ feed, canRestart, showNotification, showError, quit, publicKey }: UpdateOptions) {
  if (!feed) {
    console.log('No update feed is set, so the program won’t be updated.')
    return
  }
  const updater = new Updater({ feed, publicKey, version: runningVersion(), versions: downloadedVersionsFolder() })
  const boxes = errorBoxes(showError)
  let installing = false

  async function installUpdate() {
    await new Promise(setImmediate)
    await requestRestart()
    await quit()
  }

  /** Restarts with the new version as soon as the page allows it. If the user quits first, the next start uses it. */
  async function installWhenAllowed() {
    if (installing) return
    if (!hasLauncher()) return console.log('The new version will be used from the next start.')
    installing = true
    while (!(await canRestart().catch(() => false))) await pause(RETRY_DELAY)
    await installUpdate()
  }

  updater.on('checking', () => console.log('CHECKING FOR UPDATE', Date.now()))
  updater.on('available', version => {
    console.log('UPDATE AVAILABLE', Date.now())
    showNotification('Mirevo', `Version ${version} is being downloaded and will start automatically.`).catch(
      console.error,
    )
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
      await pause(CHECK_INTERVAL)
    }
  }
  void keepChecking()
}
