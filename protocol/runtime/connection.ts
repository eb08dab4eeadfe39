import { LibrarySocket } from '#socket'
import { type Header, readFrame } from './header.ts'
import type { Buffer } from './index.ts'

interface ConnectionOptions {
  onConnect?(): void
  onDisconnect?(): void
}
/** Called with the frame's header and the buffer standing at the payload. */
type ReplyHandler = (header: Header, buffer: Buffer) => void
/** What a call gets to work with when it registers. */
export interface CallOptions {
  enqueue(frame: Uint8Array<ArrayBuffer>): void
  onCall(id: number, handler: ReplyHandler): void
  onDisconnect(callback: () => void): void
}

/** A handshake that takes longer hangs. */
const HANDSHAKE_PATIENCE = 2900

let socket: WebSocket | undefined
let openedAt = 0
let heardAt = 0
/** Runs while something was sent and nothing has arrived since. */
let silence: ReturnType<typeof setTimeout> | undefined
let patience = 10_000
let options: ConnectionOptions = {}
const queue: Uint8Array<ArrayBuffer>[] = []
const callbacks = new Map<number, ReplyHandler>()
const disconnectCallbacksForCalls = new Set<() => void>()

const callOptions: CallOptions = {
  enqueue(frame) {
    queue.push(frame)
    dequeue()
  },
  onCall: (id, handler) => callbacks.set(id, handler),
  onDisconnect: callback => disconnectCallbacksForCalls.add(callback),
}

export function registerCall(registration: (options: CallOptions) => void) {
  registration(callOptions)
}

export function isConnected() {
  return socket !== undefined && socket.readyState === socket.OPEN
}

export const isConnecting = () => socket !== undefined && socket.readyState === socket.CONNECTING

/** When something arrived the last time, by the clock of `performance.now()`, which nobody sets. */
export const lastHeard = () => heardAt

/** A connection is dead, and ends, when nothing arrives on it for this long after something was sent. */
export function setPatience(ms: number) {
  patience = ms
}

/**
 * Opens the connection, or takes over the one that is there: the new callbacks replace the old ones in any case. A
 * handshake that hangs begins anew, and what waits for it goes out on the next one.
 */
export function connect(url: string, newOptions: ConnectionOptions = {}) {
  options = newOptions
  const hangs = isConnecting() && performance.now() - openedAt >= HANDSHAKE_PATIENCE
  if (!socket || hangs || socket.readyState === socket.CLOSED) {
    const old = socket
    open(url)
    old?.close()
  } else if (isConnected()) attempt(() => options.onConnect?.())
}

/** Also tells everybody when there was no socket: whoever waits for the end of a connection hears of it. */
export function close() {
  const old = socket
  socket = undefined
  queue.length = 0
  endSilence()
  if (old) {
    old.close()
    console.log('WebSocket closed')
  }
  console.log('Connection closed')
  for (const callback of disconnectCallbacksForCalls) attempt(callback)
  attempt(() => options.onDisconnect?.())
}

function open(url: string) {
  const opened = new (findSocket())(url)
  opened.binaryType = 'arraybuffer'
  socket = opened
  openedAt = performance.now()
  // a socket that was closed or replaced still has events to come: they are no longer ours
  const on = <K extends keyof WebSocketEventMap>(type: K, listener: (event: WebSocketEventMap[K]) => void) =>
    opened.addEventListener(type, event => {
      if (socket === opened) listener(event)
    })
  on('open', () => {
    heardAt = performance.now()
    console.log(`Connected to ${url}`)
    attempt(() => options.onConnect?.())
    dequeue()
  })
  on('message', ({ data }) => {
    heardAt = performance.now()
    endSilence()
    if (typeof data !== 'string') attempt(() => receive(new Uint8Array(data)))
  })
  on('error', event => {
    console.error(event)
    close()
  })
  on('close', close)
}

let Socket: typeof WebSocket | undefined
/** Looked up at the first connection, so that a program that only wants the types needs no socket client. */
function findSocket() {
  if (Socket) return Socket
  Socket = globalThis.WebSocket ?? LibrarySocket
  if (!Socket) throw new Error('Unable to locate a websocket implementation')
  console.log(`native websocket: ${Socket === globalThis.WebSocket}`)
  return Socket
}

function dequeue() {
  if (!isConnected() || !queue.length) return
  for (const frame of queue.splice(0)) socket!.send(frame)
  silence ??= setTimeout(() => {
    console.warn('The connection is silent.')
    close()
  }, patience)
}

function endSilence() {
  clearTimeout(silence)
  silence = undefined
}

function receive(bytes: Uint8Array) {
  const { header, call, buffer } = readFrame(bytes)
  if ((globalThis as { torvelDebug?: unknown }).torvelDebug) console.log(`Received type (${call})`)
  const handler = callbacks.get(call)
  if (handler) handler(header, buffer)
  else console.error(`Unknown callback for call (${call})`)
}

/** Runs a callback so that its failure ends nothing else: it surfaces as an uncaught error of the program. */
function attempt(callback: () => void) {
  try {
    callback()
  } catch (error) {
    queueMicrotask(() => {
      throw error
    })
  }
}
