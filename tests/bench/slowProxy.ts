import { type AddressInfo, connect, createServer, type Socket } from 'node:net'

const BYTES_PER_MS = 500
/** One-way delay, in milliseconds. */
const DELAY = 30
/** Maximum size of a chunk, in bytes. */
const CHUNK = 8 * 1024

/**
 * Opens a proxy to a local port. All its connections share 4 Mbit/s, with a round-trip time of 60 ms. The browser's own
 * throttling isn't suitable: it counts compressed responses at their uncompressed size.
 */
export async function startSlowProxy(port: number) {
  const forwarded = { requests: 0, bytes: 0 }
  const oneWay = (count: (bytes: Buffer) => void) => {
    let free = 0
    return function forward(from: Socket, to: Socket) {
      const after = (length: number, act: () => void) => {
        free = Math.max(free, performance.now()) + length / BYTES_PER_MS
        setTimeout(act, free - performance.now() + DELAY)
      }
      from.on('data', bytes => {
        count(bytes)
        for (let at = 0; at < bytes.length; at += CHUNK) {
          const chunk = bytes.subarray(at, at + CHUNK)
          after(chunk.length, () => to.destroyed || to.write(chunk))
        }
      })
      from.on('close', () => after(0, () => to.destroy()))
      from.on('error', () => {})
    }
  }
  const up = oneWay(bytes => (forwarded.requests += Number(bytes.toString('latin1', 0, 4) === 'GET ')))
  const down = oneWay(bytes => (forwarded.bytes += bytes.length))
  const proxy = createServer({ noDelay: true }, client => {
    const server = connect({ port, host: '127.0.0.1', noDelay: true })
    up(client, server)
    down(server, client)
  })
  await new Promise<void>(listening => proxy.listen(0, '127.0.0.1', listening))
  return { address: `http://127.0.0.1:${(proxy.address() as AddressInfo).port}`, forwarded, close: () => proxy.close() }
}
