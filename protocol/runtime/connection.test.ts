import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import * as P from '../index.ts'
import { defineConnectionTests, watchErrors } from './connection.sharedTests.ts'
import { startPeer } from './connection.peer.ts'

let peer: Awaited<ReturnType<typeof startPeer>>
beforeAll(async () => {
  peer = await startPeer()
})
afterAll(() => peer.stop())

describe('with a real server', () => defineConnectionTests(() => peer.url))

describe('the connection', () => {
  const frame = (id: number) => P.writeFrame(new P.Header(id, P.HeaderRole.Consumer, false), 1, P.TorvelRuntime.EMPTY)
  let enqueue!: (frame: Uint8Array<ArrayBuffer>) => void
  const order: string[] = []
  P.registerCall(options => {
    enqueue = options.enqueue
    options.onDisconnect(() => {
      order.push('first')
      throw new Error('fails')
    })
    options.onDisconnect(() => order.push('second'))
  })
  const { uncaught, logged } = watchErrors()

  test('queues early frames, uses the latest callbacks, and continues if a callback throws', async () => {
    peer.frames.length = 0
    const old = vi.fn()
    enqueue(frame(1))
    P.connect(peer.url, { onConnect: old })
    P.connect('ws://never.invalid', {
      onConnect() {
        enqueue(frame(3))
        throw new Error('fails')
      },
    })
    enqueue(frame(2))
    expect(P.isConnected()).toBe(false)
    await vi.waitFor(() => expect(peer.frames).toEqual([frame(1), frame(2), frame(3)]))
    expect(uncaught).toEqual([new Error('fails')])
    expect(old).not.toHaveBeenCalled()

    const late = vi.fn()
    P.connect('ws://never.invalid', { onConnect: late })
    expect(late).toHaveBeenCalledOnce()
    P.close()
  })

  test('closes immediately, drops unsent frames, and runs all disconnect callbacks even without a socket', async () => {
    peer.frames.length = order.length = 0
    const onDisconnect = () => order.push('last')
    P.connect(peer.url, { onDisconnect })
    enqueue(frame(1))
    P.close()
    expect(order).toEqual(['first', 'second', 'last'])
    P.close()
    expect(order).toHaveLength(6)

    await new Promise<void>(onConnect => P.connect(peer.url, { onConnect, onDisconnect }))
    enqueue(frame(2))
    await vi.waitFor(() => expect(peer.frames).toEqual([frame(2)]))
    expect(order).toHaveLength(6)
    P.close()
  })

  test('restarts a hanging handshake, and keeps the queued frames', async () => {
    peer.frames.length = 0
    const mute = createServer().listen(0, '127.0.0.1')
    await once(mute, 'listening')
    const onDisconnect = vi.fn()
    P.connect(`ws://127.0.0.1:${(mute.address() as AddressInfo).port}`, { onDisconnect })
    enqueue(frame(1))
    const now = performance.now()
    const clock = vi.spyOn(performance, 'now').mockReturnValue(now + 2000)
    P.connect(peer.url, { onDisconnect })
    expect(P.isConnected()).toBe(false)
    clock.mockReturnValue(now + 3000)
    P.connect(peer.url, { onDisconnect })
    await vi.waitFor(() => expect(peer.frames).toEqual([frame(1)]))
    expect(onDisconnect).not.toHaveBeenCalled()
    clock.mockRestore()
    P.close()
    mute.close()
  })

  test('closes if a frame gets no response, but not while idle', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    P.setResponseTimeout(200)
    const onDisconnect = vi.fn()
    P.connect(peer.url, { onDisconnect })
    await P.AccountPing(new P.Auth.Requester())
    await new Promise(resolve => setTimeout(resolve, 300))
    expect(P.isConnected()).toBe(true)
    enqueue(frame(1))
    await vi.waitFor(() => expect(onDisconnect).toHaveBeenCalledOnce())
    P.setResponseTimeout(10_000)
  })

  test('reports an unreachable server as a disconnection', async () => {
    await new Promise<void>(onDisconnect => P.connect('ws://127.0.0.1:1', { onDisconnect }))
    expect(logged).toHaveBeenCalledOnce()
    expect(() => P.connect('no address')).toThrow()
    expect(P.isConnected()).toBe(false)
  })
})
