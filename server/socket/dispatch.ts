import { setTimeout as sleep } from 'node:timers/promises'
import * as P from '#protocol'
import { calls } from '#protocol/table'
import type { Call, Caller, CallName, Handlers } from '../calls/handler.ts'
import { handlers, preprocessors } from '../calls/index.ts'
import { findCaller } from '../credentials.ts'
import type { Data } from '../data/data.ts'
import { Refusal, refuse } from '../refusal.ts'
import type { Connection } from './connection.ts'
import type { Faults, ResponseFault } from './faults.ts'
import type { Presence } from './presence.ts'
import type { Streams } from './streams.ts'

type Value = P.TorvelRuntime.Type
type Readable = { Read(buffer: P.TorvelRuntime.Buffer): Value }
type AnyHandler = (input: Value, call: Call) => Value

const names = new Map(Object.entries(calls).map(([name, { id }]) => [id, name as CallName]))

/**
 * Calls that don't require a signed-in caller. The handlers for signing out and for changing an e-mail record check the
 * caller themselves.
 */
const publicCalls = new Set<CallName>([
  'AccountChangeEmail',
  'AccountRequestOneTimeCode',
  'AccountSignIn',
  'AccountSignUp',
  'AccountSignOut',
  'AccountGetProfiles',
  'GroupGetProfiles',
  'AggregateSearchGiphy',
])

/**
 * Returns whether a call's response may be long. Long responses wait for each other, so that they don't delay other
 * responses on a slow connection. Such calls also have their own commits: when two users connect at the same time, the
 * second one must find the first one online.
 */
const mayBeLong = (name: CallName) => /^[A-Z][a-z]+(Boot|Get|Search)/.test(name)

export interface Parts {
  data: Data
  streams: Streams
  presence: Presence
  faults: Faults
  log(line: string): void
}

/** Handles one frame: stores the changes, then sends the response, then the events. */
export async function handleFrame(parts: Parts, connection: Connection, bytes: Uint8Array) {
  // A frame without a complete header gets no response, since its transaction is unknown.
  if (bytes.length < 8) return
  const { header, call, buffer } = P.readFrame(bytes)
  const name = names.get(call)
  const respond = (value: Value, failed: boolean) =>
    connection.send(P.writeFrame(new P.Header(header.id, P.HeaderRole.Producer, failed), call, value))

  let fault: ResponseFault = {}
  let work: Awaited<ReturnType<typeof perform>>
  try {
    if (!name) throw refuse.unimplemented(`Unknown call: ${call}`)
    fault = parts.faults.response?.(name) ?? {}
    if (fault.refuse) throw fault.refuse
    const input = read(name, buffer)
    const prepare = preprocessors[name] as ((input: Value, data: Data) => Promise<void>) | undefined
    if (prepare) await prepare(input, parts.data)
    if (mayBeLong(name)) {
      await connection.waitBeforeLongResponse()
      if (!connection.isOpen) return
    }
    work = await perform(parts, connection, name, input)
  } catch (error) {
    return respond(asError(error), true)
  }

  if (fault.delay) await sleep(fault.delay)
  if (fault.close) connection.close()
  if (!fault.drop) respond(work.output, false)
  if (name === 'AggregateBoot') startStream(parts, connection, { ...work.caller!, transaction: header.id })
  work.deliver()
  if (work.caller) parts.presence.markActive(work.caller.emailId)
}

function read(name: CallName, buffer: P.TorvelRuntime.Buffer): Value {
  try {
    const input = (calls[name].Input as Readable).Read(buffer)
    if (buffer.offset === buffer.limit) return input
  } catch {}
  throw refuse.usage('Malformed request')
}

/**
 * Runs the call's handler in one transaction. Collects everything that may be sent only after the commit, and returns
 * it as `deliver`.
 */
async function perform({ data, streams, presence, faults, log }: Parts, own: Connection, name: CallName, input: Value) {
  const afterCommit: (() => void)[] = []
  const requester = input instanceof P.Auth.Requester ? input : (input as { requester?: P.Auth.Requester }).requester
  let caller: Caller | undefined

  const call: Call = {
    data,
    now: new P.Torvel.SecondClock(BigInt(Math.floor(Date.now() / 1000))),
    caller: () => (caller ??= own.caller = findCaller(data, requester)),
    get lastCaller() {
      const isSignedIn = own.caller && data.deviceTokens.doesExist(own.caller.deviceId)
      return isSignedIn ? own.caller : undefined
    },
    setCaller(newcomer) {
      caller = newcomer
    },
    sendEvent(accountIds, event) {
      const receivers = [...accountIds]
      afterCommit.push(() => streams.sendEvent(receivers, event))
      if (faults.repeatEvents) afterCommit.push(() => streams.sendEvent(receivers, event))
    },
    mail(mail) {
      data.mails.put(data.nextId('mail'), { ...mail, sent: Date.now() })
      afterCommit.push(() => log(`Mail to ${mail.to}: ${mail.subject} ${mail.link}`))
    },
    disconnectDevice(deviceId) {
      afterCommit.push(() => {
        for (const connection of streams.ofDevice(deviceId)) {
          endStream({ streams, presence }, connection)
          if (connection !== own) connection.close()
        }
      })
    },
    isOnline: accountId => presence.isOnline(accountId),
  }

  const work = () => {
    if (!publicCalls.has(name)) call.caller()
    return (handlers[name as keyof Handlers] as AnyHandler)(input, call)
  }
  const output = mayBeLong(name) ? data.transaction(work) : await data.batchedTransaction(work)
  const deliver = () => {
    for (const act of afterCommit) act()
  }
  return { output, caller, deliver }
}

function startStream({ streams, presence }: Parts, connection: Connection, stream: NonNullable<Connection['stream']>) {
  const before = connection.stream?.emailId
  streams.start(connection, stream)
  if (before) presence.check(before)
}

export function endStream({ streams, presence }: Pick<Parts, 'streams' | 'presence'>, connection: Connection) {
  const before = connection.stream?.emailId
  streams.end(connection)
  if (before) presence.check(before)
}

function asError(error: unknown) {
  if (error instanceof Refusal) return error.error
  console.error('A call failed:', error)
  const status = P.Error.Status.Unexpected()
  return P.Error.Error.Call(new P.Error.Call({ status, message: new P.Error.Message('The server failed') }))
}
