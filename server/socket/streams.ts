import * as P from '#protocol'
import { calls } from '#protocol/table'
import type { Data } from '../data/data.ts'
import type { Connection } from './connection.ts'

/** The open boot streams. Each serves all accounts of its e-mail record. */
export class Streams {
  private readonly open = new Map<number, Set<Connection>>()
  /** IDs of e-mail records, keyed by account ID. They never change, since accounts stay with their record. */
  private readonly owners = new Map<number, number>()

  constructor(private readonly data: Data) {}

  /** Opens a connection's stream, which replaces its older one. */
  start(connection: Connection, stream: NonNullable<Connection['stream']>) {
    this.end(connection)
    connection.stream = stream
    const others = this.open.get(stream.emailId)
    if (others) others.add(connection)
    else this.open.set(stream.emailId, new Set([connection]))
  }
  end(connection: Connection) {
    const { emailId = 0 } = connection.stream ?? {}
    const held = this.open.get(emailId)
    held?.delete(connection)
    if (!held?.size) this.open.delete(emailId)
    connection.stream = undefined
  }
  of(emailId: number) {
    return [...(this.open.get(emailId) ?? [])]
  }
  ofDevice(deviceId: number) {
    return [...this.open.values()].flatMap(held => [...held]).filter(({ stream }) => stream?.deviceId === deviceId)
  }
  ownerOf(accountId: number) {
    const known = this.owners.get(accountId) ?? this.data.accounts.get(accountId)?.emailId?.value
    if (known) this.owners.set(accountId, known)
    return known
  }

  /** Sends an event once to every stream that serves one of the accounts. */
  sendEvent(accountIds: Iterable<number>, event: P.Aggregate.BootEvent) {
    const receivers = new Set<Connection>()
    for (const id of accountIds)
      for (const connection of this.open.get(this.ownerOf(id) ?? 0) ?? []) receivers.add(connection)
    if (!receivers.size) return
    const frame = P.writeFrame(new P.Header(0, P.HeaderRole.Producer, false), calls.AggregateBoot.id, event)
    for (const connection of receivers) connection.send(copyForTransaction(frame, connection.stream!.transaction))
  }
}

/** Returns a copy of a frame for another transaction, so that a long event is encoded only once for all receivers. */
function copyForTransaction(frame: Uint8Array, transaction: number) {
  const copy = Buffer.from(frame)
  copy.writeUInt32BE((copy.readUInt32BE() | transaction) >>> 0)
  return copy
}
