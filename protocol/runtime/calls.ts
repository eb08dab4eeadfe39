import { callIds } from '../calls/ids.ts'
import * as Failure from '../types/error.ts'
import { type CallOptions, registerCall } from './connection.ts'
import { Header, HeaderRole, LAST_TRANSACTION, writeFrame } from './header.ts'
import type { Buffer, Type } from './index.ts'

/** Type of a call's response. */
interface Readable<T> {
  Read(buffer: Buffer): T
}

export class TransactionCounter {
  id = 0
  /** Returns the next ID. The first one is 0, and 1 follows the last one. */
  next() {
    const { id } = this
    this.id = id === LAST_TRANSACTION ? 1 : id + 1
    return id
  }
}

interface Request {
  fulfill(output: unknown): void
  fail(error: unknown): void
}
/** Pending requests, keyed by call ID, then by transaction ID. */
const requests = new Map<number, Map<number, Request>>()

/** Error of a call whose connection closes before the response arrives. The server may have processed the call. */
export const CONNECTION_CLOSED = Failure.Error.Call(
  new Failure.Call({ status: Failure.Status.Unavailable(), message: new Failure.Message('Connection closed') }),
)

function failRequests() {
  for (const pending of requests.values()) {
    for (const { fail } of pending.values()) fail(CONNECTION_CLOSED)
    pending.clear()
  }
}

/**
 * Registers every call of the protocol, even unused ones, so that an unexpected response is logged as an unknown
 * transaction.
 */
function registerAll({ onCall, onDisconnect }: CallOptions) {
  for (const id of callIds) onCall(id, () => console.error('Unknown transaction'))
  onDisconnect(failRequests)
}

/** Creates the function that sends a call with a single response. */
export function call<Input extends Type, Output>(id: number, output: Readable<Output>) {
  if (!requests.size) registerCall(registerAll)
  const counter = new TransactionCounter()
  const pending = new Map<number, Request>()
  requests.set(id, pending)
  let enqueue!: CallOptions['enqueue']

  registerCall(connection => {
    enqueue = connection.enqueue
    connection.onCall(id, (header, buffer) => {
      const request = pending.get(header.id)
      if (!request) return console.error('Unknown transaction')
      pending.delete(header.id)
      try {
        if (header.error) request.fail(Failure.Error.Read(buffer))
        else request.fulfill(output.Read(buffer))
      } catch (error) {
        request.fail(error)
        throw error
      }
    })
  })

  return (input: Input) => {
    const header = new Header(counter.next(), HeaderRole.Consumer, false)
    const frame = writeFrame(header, id, input)
    return new Promise<Output>((fulfill, fail) => {
      pending.set(header.id, { fulfill: fulfill as Request['fulfill'], fail })
      enqueue(frame)
    })
  }
}

export enum CallResultKind {
  Error = 0,
  Output = 1,
}
export type CallResult<Output> =
  | { type: CallResultKind.Error; error: Failure.Error }
  | { type: CallResultKind.Output; output: Output }
/** Called with every result of a stream; `send` sends another input in the same transaction. */
type StreamCallback<Input, Output> = (result: CallResult<Output>, send: (input: Input) => void) => void

/** Creates the function that sends a call with any number of responses, until the connection closes. */
export function stream<Input extends Type, Output>(name: string, id: number, output: Readable<Output>) {
  const counter = new TransactionCounter()
  const streams = new Map<number, (result: CallResult<Output>) => void>()
  let enqueue!: CallOptions['enqueue']

  registerCall(connection => {
    enqueue = connection.enqueue
    connection.onCall(id, (header, buffer) => {
      const notify = streams.get(header.id)
      if (!notify) console.error(`Unknown callback for call (${name})`)
      else if (header.error) notify({ type: CallResultKind.Error, error: Failure.Error.Read(buffer) })
      else notify({ type: CallResultKind.Output, output: output.Read(buffer) })
    })
    connection.onDisconnect(() => streams.clear())
  })

  return (input: Input, callback: StreamCallback<Input, Output>) => {
    const header = new Header(counter.next(), HeaderRole.Consumer, false)
    const send = (value: Input) => enqueue(writeFrame(header, id, value))
    const first = writeFrame(header, id, input)
    streams.set(header.id, result => callback(result, send))
    enqueue(first)
  }
}
