import { LibrarySocket } from '#socket'
import { type Header, readFrame } from './header.ts'
import type { Buffer } from './index.ts'

interface ConnectionOptions {
  onConnect?(): void
  onDisconnect?(): void
}
/** Called with the frame's header and a buffer at the start of the payload. */
type ResponseHandler = (header: Header, buffer: Buffer) => void
/** Functions that a call receives when it registers. */
export interface CallOptions {
  enqueue(frame: Uint8Array<ArrayBuffer>): void
  onCall(id: number, handler: ResponseHandler): void
  onDisconnect(callback: () => void): void
}

/** Time after which a handshake counts as hanging, in milliseconds. */
const HANDSHAKE_TIMEOUT = 2900

let socket: WebSocket | undefined
let openedAt = 0
let receivedAt = 0
/** Timer that runs after a frame was sent, until data arrives. */
let responseTimer: ReturnType<typeof setTimeout> | undefined
let responseTimeout = 10_000
let options: ConnectionOptions = {}
const queue: Uint8Array<ArrayBuffer>[] = []
const callbacks = new Map<number, ResponseHandler>()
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

/** Returns when data last arrived, as a value of `performance.now()`, which doesn't depend on the system clock. */
export const lastReceivedAt = () => receivedAt

/** Sets the time limit for incoming data after a frame was sent. The connection closes when it is exceeded. */
export function setResponseTimeout(ms: number) {
  responseTimeout = ms
}

/**
 * Opens the connection, or reuses the existing one. The new callbacks always replace the old ones. Restarts a hanging
 * handshake, and sends the queued frames after the new one.
 */
export function connect(url: string, newOptions: ConnectionOptions = {}) {
  options = newOptions
  const hangs = isConnecting() && performance.now() - openedAt >= HANDSHAKE_TIMEOUT
  if (!socket || hangs || socket.readyState === socket.CLOSED) {
    const old = socket
    open(url)
    old?.close()
  } else if (isConnected()) attempt(() => options.onConnect?.())
}

/** Closes the connection. Runs the disconnect callbacks even without a socket, since callers may wait for them. */
export function close() {
  const old = socket
  socket = undefined
  queue.length = 0
  stopResponseTimer()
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
  // Ignore late events of a socket that was closed or replaced.
  const on = <K extends keyof WebSocketEventMap>(type: K, listener: (event: WebSocketEventMap[K]) => void) =>
    opened.addEventListener(type, event => {
      if (socket === opened) listener(event)
    })
  on('open', () => {
    receivedAt = performance.now()
    console.log(`Connected to ${url}`)
    attempt(() => options.onConnect?.())
    dequeue()
  })
  on('message', ({ data }) => {
    receivedAt = performance.now()
    stopResponseTimer()
    if (typeof data !== 'string') attempt(() => receive(new Uint8Array(data)))
  })
  on('error', event => {
    console.error(event)
    close()
  })
  on('close', close)
}

let Socket: typeof WebSocket | undefined
/**
 * Returns the WebSocket class. Looks it up only for the first connection, so that programs that only use the types need
 * no socket library.
 */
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
  responseTimer ??= setTimeout(() => {
    console.warn('The connection is silent.')
    close()
  }, responseTimeout)
}

function stopResponseTimer() {
  clearTimeout(responseTimer)
  responseTimer = undefined
}

function receive(bytes: Uint8Array) {
  const { header, call, buffer } = readFrame(bytes)
  if ((globalThis as { torvelDebug?: unknown }).torvelDebug) console.log(`Received type (${call})`)
  const handler = callbacks.get(call)
  if (handler) handler(header, buffer)
  else console.error(`Unknown callback for call (${call})`)
}

/** Runs a callback. If it throws, reports the error as uncaught, so that the caller can continue. */
function attempt(callback: () => void) {
  try {
    callback()
  } catch (error) {
    queueMicrotask(() => {
      throw error
    })
  }
}
