import { EventEmitter } from 'node:events'
import { cp, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import type { Bounds } from '../platform.ts'
import type { DevTools, Session } from './devtools.ts'

const EVENTS = ['windows.onBoundsChanged', 'windows.onFocusChanged', 'windows.onRemoved', 'downloads.onChanged']

/**
 * Gives access to the browser's extension API through a helper extension: `call('windows.update', ...)`,
 * `on('windows.onRemoved', ...)`.
 */
export class Extension extends EventEmitter {
  readonly #worker: Session

  private constructor(worker: Session) {
    super()
    this.#worker = worker
    worker.on('Runtime.bindingCalled', ({ payload }) => {
      const [event, ...values] = JSON.parse(payload)
      this.emit(event, ...values)
    })
  }

  static async load(devTools: DevTools, profile: string) {
    // Copy the helper, since the browser writes into its folder and the installation folder may be read-only.
    const folder = join(profile, 'helper')
    await rm(folder, { recursive: true, force: true })
    await cp(join(import.meta.dirname, 'helper'), folder, { recursive: true })
    const workers = new Map<string, Session>()
    devTools.browser.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      if (targetInfo.type === 'service_worker') workers.set(new URL(targetInfo.url).host, devTools.session(sessionId))
    })
    const { id } = await devTools.browser.send('Extensions.loadUnpacked', { path: folder })
    while (!workers.has(id)) await pause(5)

    const extension = new Extension(workers.get(id)!)
    await extension.#worker.send('Runtime.runIfWaitingForDebugger')
    // Right after its start, the worker has no `chrome` object yet.
    while ((await extension.#evaluate('typeof chrome')) !== 'object') await pause(5)
    await extension.#worker.send('Runtime.addBinding', { name: 'report' })
    for (const event of EVENTS)
      await extension.#evaluate(
        `chrome.${event}.addListener((...values) => report(JSON.stringify(['${event}', ...values])))`,
      )
    return extension
  }

  call(name: string, ...args: unknown[]) {
    return this.#evaluate(`chrome.${name}(${args.map(value => JSON.stringify(value)).join()})`)
  }

  /** Returns the work areas of all displays, the primary one first. */
  async workAreas(): Promise<Bounds[]> {
    const displays: { isPrimary: boolean; workArea: Record<'left' | 'top' | 'width' | 'height', number> }[] =
      await this.call('system.display.getInfo')
    return displays
      .sort((one, other) => Number(other.isPrimary) - Number(one.isPrimary))
      .map(({ workArea: { left, top, width, height } }) => ({ x: left, y: top, width, height }))
  }

  async #evaluate(expression: string): Promise<any> {
    const options = { expression, awaitPromise: true, returnByValue: true }
    const { result, exceptionDetails } = await this.#worker.send('Runtime.evaluate', options)
    if (exceptionDetails) {
      const { exception, text } = exceptionDetails
      // Only the first line is useful: the stack trace points into the helper, which contains none of our code.
      throw new Error(exception?.description?.split('\n')[0] ?? text)
    }
    return result.value
  }
}
