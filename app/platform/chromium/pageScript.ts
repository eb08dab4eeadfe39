import type { Session } from './devtools.ts'

/** Sends a request to the shell and resolves to the response. */
export type Ask = (request: string, ...args: unknown[]) => Promise<any>

/**
 * A script that runs in every document of a window before the page's own scripts, and the requests that it may send.
 */
export interface PageScript<Data = any> {
  /** Sent to the page as source code, so it can use only its arguments. */
  run(ask: Ask, data: Data, uses: any): void
  /** Functions from other files that `run` calls. They too can use only their arguments. */
  uses?: Record<string, (...args: any[]) => unknown>
  data?: Data
  requests?: Record<string, (...args: any[]) => unknown>
  /**
   * Whether the script shares its global variables with the page's own scripts. Otherwise it shares only the document.
   */
  shared?: boolean
}

/** Runs in the page. Replaces the binding with a function of the same name that receives the responses. */
function connect(name: string, origin: string, run: (ask: Ask, data: unknown) => void, data: unknown) {
  const page = globalThis as Record<string, any>
  const send = page[name] as (text: string) => void
  delete page[name]
  if (top !== self || self.origin !== origin) return
  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>()
  let lastId = 0
  Object.defineProperty(page, name, {
    value(id: number, error: string | null, value: unknown) {
      const asked = waiting.get(id)
      waiting.delete(id)
      if (error === null) asked?.resolve(value)
      else asked?.reject(new Error(error))
    },
  })
  const ask: Ask = (request, ...args) =>
    new Promise((resolve, reject) => {
      const id = ++lastId
      waiting.set(id, { resolve, reject })
      send(JSON.stringify({ id, request, args }))
    })
  run(ask, data)
}

let lastScript = 0

/** The documents that belong to a window: those of one origin in its main frame. */
export interface Home {
  frameId: string
  origin: string
}

/**
 * Adds a script to a page that is paused before its first document. Only documents that match `Home` run the script and
 * get responses.
 */
export async function addPageScript(page: Session, { frameId, origin }: Home, script: PageScript) {
  const name = `__shell${++lastScript}`
  const world = script.shared ? undefined : 'shell'
  const contexts = new Set<number>()
  page.on('Runtime.executionContextCreated', ({ context }) => {
    const isOurs = script.shared ? context.auxData.isDefault : context.name === world
    if (isOurs && context.auxData.frameId === frameId && context.origin === origin) contexts.add(context.id)
  })
  page.on('Runtime.executionContextDestroyed', ({ executionContextId }) => contexts.delete(executionContextId))

  page.on('Runtime.bindingCalled', async ({ name: called, payload, executionContextId }) => {
    if (called !== name || !contexts.has(executionContextId)) return
    const { id, request, args } = JSON.parse(payload)
    const result = await Promise.resolve()
      .then(() => {
        if (!script.requests || !Object.hasOwn(script.requests, request)) throw new Error(`Unknown request: ${request}`)
        return script.requests[request]!(...args)
      })
      .then(
        value => [null, value],
        error => [error instanceof Error ? error.message : String(error)],
      )
    const response = {
      executionContextId,
      functionDeclaration: `function (...result) { globalThis.${name}(...result) }`,
      arguments: [id, ...result].map(value => ({ value })),
    }
    // The page may have navigated away in the meantime.
    await page.send('Runtime.callFunctionOn', response).catch(() => {})
  })

  await page.send('Runtime.addBinding', { name, ...(world && { executionContextName: world }) })
  // Compilers may wrap functions in a call of `__name`, which isn't defined in the page.
  const source = `{
    const __name = value => value
    const uses = { ${Object.entries(script.uses ?? {}).map(([use, text]) => `${use}: ${text}`)} }
    const run = { ${asMethod(script.run)} }.run
    ;(${connect})(${JSON.stringify(name)}, ${JSON.stringify(origin)}, (ask, data) => run(ask, data, uses), ${JSON.stringify(script.data)})
  }`
  await page.send('Page.addScriptToEvaluateOnNewDocument', { source, ...(world && { worldName: world }) })
}

/**
 * Returns the source of `run` as a property. The function may be written as a method, an arrow function or a plain
 * function.
 */
function asMethod(run: PageScript['run']): string {
  const text = String(run)
  return /^run\s*\(/.test(text) ? text : `run: ${text}`
}
