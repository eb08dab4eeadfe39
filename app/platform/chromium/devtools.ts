import type { ChildProcess } from 'node:child_process'
import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'

/** Fields of a message. They have no types, since the shell uses only a few calls and each is tested. */
type Fields = Record<string, any>

interface Waiting {
  method: string
  resolve(result: Fields): void
  reject(error: Error): void
}

/** A DevTools session with a page or a worker. The session without an ID belongs to the browser itself. */
export class Session extends EventEmitter {
  readonly #devTools: DevTools
  readonly #id: string | undefined

  constructor(devTools: DevTools, id?: string) {
    super()
    this.#devTools = devTools
    this.#id = id
  }

  send(method: string, params: Fields = {}): Promise<Fields> {
    return this.#devTools.send(method, params, this.#id)
  }
}

/**
 * Client for the DevTools protocol over the browser's pipe: it writes to file descriptor 3 and reads from 4. Each
 * message ends with a zero byte.
 */
export class DevTools {
  readonly browser = new Session(this)
  readonly closed: Promise<void>
  readonly #sessions = new Map<string, Session>()
  readonly #waiting = new Map<number, Waiting>()
  readonly #output: Writable
  #lastId = 0
  #isClosed = false

  constructor(child: ChildProcess) {
    this.#output = child.stdio[3] as Writable
    this.#output.on('error', () => {})
    const input = child.stdio[4] as Readable
    const parts: Buffer[] = []
    input.on('data', (chunk: Buffer) => {
      for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0)) {
        parts.push(chunk.subarray(0, end))
        this.#receive(JSON.parse(Buffer.concat(parts).toString()))
        parts.length = 0
        chunk = chunk.subarray(end + 1)
      }
      if (chunk.length) parts.push(chunk)
    })
    input.on('error', () => {})
    this.closed = new Promise(resolve => input.once('close', resolve)).then(() => this.#end())
  }

  session(id: string): Session {
    let session = this.#sessions.get(id)
    if (!session) this.#sessions.set(id, (session = new Session(this, id)))
    return session
  }

  send(method: string, params: Fields, sessionId?: string): Promise<Fields> {
    if (this.#isClosed) return Promise.reject(new Error(`${method}: the browser was closed`))
    const id = ++this.#lastId
    return new Promise((resolve, reject) => {
      this.#waiting.set(id, { method, resolve, reject })
      this.#output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
    })
  }

  #receive(message: Fields) {
    if (!message.id) {
      if (message.method === 'Target.detachedFromTarget') this.#sessions.delete(message.params.sessionId)
      const session = message.sessionId ? this.#sessions.get(message.sessionId) : this.browser
      session?.emit(message.method, message.params)
      return
    }
    const waiting = this.#waiting.get(message.id)
    this.#waiting.delete(message.id)
    if (message.error) waiting?.reject(new Error(`${waiting.method}: ${message.error.message}`))
    else waiting?.resolve(message.result)
  }

  #end() {
    this.#isClosed = true
    for (const { method, reject } of this.#waiting.values()) reject(new Error(`${method}: the browser was closed`))
    this.#waiting.clear()
  }
}
