import { type AddressInfo, connect, createServer, type Socket } from 'node:net'

const BYTES_PER_MS = 500
/** One-way delay, in milliseconds. */
const DELAY = 30
/** Maximum size of a chunk, in bytes. */
const PIECE = 8 * 1024

/**
 * Opens a proxy to a local port. All its connections share 4 Mbit/s, with a round-trip time of 60 ms. The browser's own
 * throttling isn't suitable: it counts compressed responses at their uncompressed size.
 */
export async function openSlowLine(port: number) {
  const passed = { requests: 0, bytes: 0 }
  const oneWay = (count: (bytes: Buffer) => void) => {
    let free = 0
    return function lead(from: Socket, to: Socket) {
      const after = (length: number, act: () => void) => {
        free = Math.max(free, performance.now()) + length / BYTES_PER_MS
        setTimeout(act, free - performance.now() + DELAY)
      }
      from.on('data', bytes => {
        count(bytes)
        for (let at = 0; at < bytes.length; at += PIECE) {
          const piece = bytes.subarray(at, at + PIECE)
          after(piece.length, () => to.destroyed || to.write(piece))
        }
      })
      from.on('close', () => after(0, () => to.destroy()))
      from.on('error', () => {})
    }
  }
  const up = oneWay(bytes => (passed.requests += Number(bytes.toString('latin1', 0, 4) === 'GET ')))
  const down = oneWay(bytes => (passed.bytes += bytes.length))
  const line = createServer({ noDelay: true }, caller => {
    const server = connect({ port, host: '127.0.0.1', noDelay: true })
    up(caller, server)
    down(server, caller)
  })
  await new Promise<void>(listening => line.listen(0, '127.0.0.1', listening))
  return { address: `http://127.0.0.1:${(line.address() as AddressInfo).port}`, passed, close: () => line.close() }
}
