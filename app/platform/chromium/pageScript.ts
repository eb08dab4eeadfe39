import type { Session } from './devtools.ts'

/** Sends a request by its name; the answer comes as a promise. */
export type Ask = (request: string, ...args: unknown[]) => Promise<any>

/** A script that enters every document of a window before the page's own, and the requests that it may make. */
export interface PageScript<Data = any> {
  /** Sent to the page as text, so it sees nothing but its arguments. */
  run(ask: Ask, data: Data, uses: any): void
  /** Functions of other files that it calls, each as free of anything else. */
  uses?: Record<string, (...args: any[]) => unknown>
  data?: Data
  requests?: Record<string, (...args: any[]) => unknown>
  /** Runs among the page's own scripts, which can then see what it makes. Otherwise they share the document alone. */
  shared?: boolean
}

/** Runs in the page. The binding's name is taken over for the answers. */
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

/** The documents that a window is for: those of one origin, in its outermost frame. */
export interface Home {
  frameId: string
  origin: string
}

/** Has to be called while the page waits for its first document. No document but those of its home gets the script or an answer. */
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
    const answer = await Promise.resolve()
      .then(() => {
        if (!script.requests || !Object.hasOwn(script.requests, request)) throw new Error(`No request ${request}`)
        return script.requests[request]!(...args)
      })
      .then(
        value => [null, value],
        error => [error instanceof Error ? error.message : String(error)],
      )
    const reply = {
      executionContextId,
      functionDeclaration: `function (...answer) { globalThis.${name}(...answer) }`,
      arguments: [id, ...answer].map(value => ({ value })),
    }
    // The page may have left this document meanwhile.
    await page.send('Runtime.callFunctionOn', reply).catch(() => {})
  })

  await page.send('Runtime.addBinding', { name, ...(world && { executionContextName: world }) })
  // Compilers may wrap functions in a call of `__name`, which the page doesn't know.
  const source = `{
    const __name = value => value
    const uses = { ${Object.entries(script.uses ?? {}).map(([use, text]) => `${use}: ${text}`)} }
    const run = { ${asMethod(script.run)} }.run
    ;(${connect})(${JSON.stringify(name)}, ${JSON.stringify(origin)}, (ask, data) => run(ask, data, uses), ${JSON.stringify(script.data)})
  }`
  await page.send('Page.addScriptToEvaluateOnNewDocument', { source, ...(world && { worldName: world }) })
}

/** The text of a function is that of a method, an arrow or a plain function, whichever way it was written. */
function asMethod(run: PageScript['run']): string {
  const text = String(run)
  return /^run\s*\(/.test(text) ? text : `run: ${text}`
}
