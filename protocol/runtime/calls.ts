import { callIds } from '../calls/ids.ts'
import * as Failure from '../types/error.ts'
import { type CallOptions, registerCall } from './connection.ts'
import { Header, HeaderRole, LAST_TRANSACTION, writeFrame } from './header.ts'
import type { Buffer, Type } from './index.ts'

/** The type of what a call answers with. */
interface Readable<T> {
  Read(buffer: Buffer): T
}

export class TransactionCounter {
  id = 0
  /** Starts at 0, and begins again at 1. */
  next() {
    const { id } = this
    this.id = id === LAST_TRANSACTION ? 1 : id + 1
    return id
  }
}

interface Request {
  fulfil(output: unknown): void
  fail(error: unknown): void
}
/** What was asked and not answered yet: for each call, by transaction id. */
const requests = new Map<number, Map<number, Request>>()

/** How a call fails whose connection closes before its answer has come. The server may have done what it asked for. */
export const CONNECTION_CLOSED = Failure.Error.Call(
  new Failure.Call({ status: Failure.Status.Unavailable(), message: new Failure.Message('Connection closed') }),
)

function failRequests() {
  for (const pending of requests.values()) {
    for (const { fail } of pending.values()) fail(CONNECTION_CLOSED)
    pending.clear()
  }
}

/** Every call of the protocol is known, also those that nothing here asks: an answer to one of them is a stray one. */
function registerAll({ onCall, onDisconnect }: CallOptions) {
  for (const id of callIds) onCall(id, () => console.error('Unknown transaction'))
  onDisconnect(failRequests)
}

/** The sender of a call that is answered once. */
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
        else request.fulfil(output.Read(buffer))
      } catch (error) {
        request.fail(error)
        throw error
      }
    })
  })

  return (input: Input) => {
    const header = new Header(counter.next(), HeaderRole.Consumer, false)
    const frame = writeFrame(header, id, input)
    return new Promise<Output>((fulfil, fail) => {
      pending.set(header.id, { fulfil: fulfil as Request['fulfil'], fail })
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
/** Hears every result of a stream; `send` asks more within the same transaction. */
type StreamCallback<Input, Output> = (result: CallResult<Output>, send: (input: Input) => void) => void

/** The sender of a call that is answered any number of times, until the connection closes. */
export function stream<Input extends Type, Output>(name: string, id: number, output: Readable<Output>) {
  const counter = new TransactionCounter()
  const streams = new Map<number, (result: CallResult<Output>) => void>()
  let enqueue!: CallOptions['enqueue']

  registerCall(connection => {
    enqueue = connection.enqueue
    connection.onCall(id, (header, buffer) => {
      const tell = streams.get(header.id)
      if (!tell) console.error(`Unknown callback for call (${name})`)
      else if (header.error) tell({ type: CallResultKind.Error, error: Failure.Error.Read(buffer) })
      else tell({ type: CallResultKind.Output, output: output.Read(buffer) })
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
