import { Buffer, Type } from './index.ts'

export enum HeaderRole {
  Consumer = 0,
  Producer = 1,
}

const PRODUCER = 0x8000_0000
const ERROR = 0x4000_0000
/** Largest transaction ID; the header has 30 bits for it. */
export const LAST_TRANSACTION = 0x3fff_ffff

/** First four bytes of a frame: the role of the sender, whether the payload is an error, and the transaction ID. */
export class Header extends Type {
  static get name() {
    return 'Header'
  }
  declare id: number
  declare role: HeaderRole
  declare error: boolean

  constructor(id: number, role: HeaderRole, error: boolean) {
    super()
    this.id = id
    this.role = role
    this.error = error
  }
  Id() {
    return 4
  }
  Name() {
    return 'Header'
  }
  static override Read(buffer: Buffer) {
    const bits = buffer.getUint32()
    const role = bits & PRODUCER ? HeaderRole.Producer : HeaderRole.Consumer
    return new Header(bits & LAST_TRANSACTION, role, (bits & ERROR) !== 0)
  }
  Write(buffer: Buffer) {
    return buffer.setUint32(this.id + (this.role === HeaderRole.Producer ? PRODUCER : 0) + (this.error ? ERROR : 0))
  }
}

/** Encodes a socket message: header, call ID and payload. */
export function writeFrame(header: Header, call: number, payload: Type) {
  const buffer = new Buffer()
  try {
    header.Write(buffer)
    buffer.setUint32(call)
    payload.Write(buffer)
    return buffer.toBytes()
  } finally {
    buffer.release()
  }
}

/** Decodes the header and the call ID. The returned buffer is at the start of the payload. */
export function readFrame(bytes: Uint8Array) {
  const buffer = new Buffer(0, bytes)
  return { header: Header.Read(buffer), call: buffer.getUint32(), buffer }
}
