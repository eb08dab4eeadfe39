import type { Buffer } from './buffer.ts'
import { Type } from './type.ts'

/** Creates the class of a type with a single primitive value. An alias is a subclass with its own ID and name. */
function plain<V>(id: number, name: string, wire: { read(b: Buffer): V; write(b: Buffer, value: V): number }) {
  return class extends Type {
    declare value: V
    constructor(value: V) {
      super()
      this.value = value
    }
    Id() {
      return id
    }
    Name() {
      return name
    }
    Write(b: Buffer) {
      return wire.write(b, this.value)
    }
    static override Read<T>(this: new (value: V) => T, b: Buffer) {
      return new this(wire.read(b))
    }
  }
}

export class TorvelEmpty extends Type {
  Id() {
    return 0
  }
  Name() {
    return 'empty'
  }
  Write(_: Buffer) {
    return 0
  }
  static override Read(_: Buffer) {
    return EMPTY
  }
}
export const EMPTY = /* @__PURE__ */ new TorvelEmpty()

export class TorvelUint8
  extends /* @__PURE__ */ plain(1, 'uint8', {
    read: b => b.getUint8(),
    write: (b, v) => b.setUint8(v),
  }) {}
export class TorvelUint16
  extends /* @__PURE__ */ plain(2, 'uint16', {
    read: b => b.getUint16(),
    write: (b, v) => b.setUint16(v),
  }) {}
export class TorvelFieldId extends TorvelUint16 {}
export class TorvelBool
  extends /* @__PURE__ */ plain(3, 'bool', {
    read: b => b.getBool(),
    write: (b, v) => b.setBool(v),
  }) {}
export class TorvelUint32
  extends /* @__PURE__ */ plain(4, 'uint32', {
    read: b => b.getUint32(),
    write: (b, v) => b.setUint32(v),
  }) {}
export class TorvelInt8
  extends /* @__PURE__ */ plain(5, 'int8', {
    read: b => (b.getUint8() << 24) >> 24,
    write: (b, v) => b.setUint8(v),
  }) {}
export class TorvelInt16
  extends /* @__PURE__ */ plain(6, 'int16', {
    read: b => (b.getUint16() << 16) >> 16,
    write: (b, v) => b.setUint16(v),
  }) {}
export class TorvelInt32
  extends /* @__PURE__ */ plain(7, 'int32', {
    read: b => b.getUint32() | 0,
    write: (b, v) => b.setUint32(v),
  }) {}
export class TorvelString
  extends /* @__PURE__ */ plain(8, 'string', {
    read: b => b.getText(),
    write: (b, v) => b.setText(v),
  }) {}
export class TorvelFloat32
  extends /* @__PURE__ */ plain(9, 'float32', {
    read: b => b.getFloat32(),
    write: (b, v) => b.setFloat32(v),
  }) {}
export class TorvelBinary
  extends /* @__PURE__ */ plain(10, 'binary', {
    read: b => b.getBinary(b.getSize()),
    write: (b, v) => b.setSize(v.length) + b.setBinary(v),
  }) {}
export class TorvelUint64
  extends /* @__PURE__ */ plain(11, 'uint64', {
    read: b => b.getUint64(),
    write: (b, v) => b.setUint64(v),
  }) {}
export class TorvelChar
  extends /* @__PURE__ */ plain(12, 'char', {
    read: b => String.fromCharCode(b.getUint32()),
    write: (b, v) => b.setUint32(v.charCodeAt(0) || 0),
  }) {}
export class TorvelUint128
  extends /* @__PURE__ */ plain(13, 'uint128', {
    read: b => b.getUint128(),
    write: (b, v) => b.setUint128(v),
  }) {}
export class TorvelId
  extends /* @__PURE__ */ plain(15, 'id', {
    read: b => b.getUint32(),
    write: (b, v) => b.setUint32(v),
  }) {}
