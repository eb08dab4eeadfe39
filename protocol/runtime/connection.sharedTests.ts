import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import * as P from '../index.ts'

const requester = new P.Auth.Requester()
const closed = P.Error.Error.Call(
  new P.Error.Call({ status: P.Error.Status.Unavailable(), message: new P.Error.Message('Connection closed') }),
)

/** Records logged errors, and errors that would otherwise be uncaught. */
export function watchErrors() {
  const uncaught: unknown[] = []
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const later = queueMicrotask
  beforeEach(() => {
    uncaught.length = 0
    logged.mockClear()
    vi.stubGlobal('queueMicrotask', (run: () => void) =>
      later(() => {
        try {
          run()
        } catch (error) {
          uncaught.push(error)
        }
      }),
    )
  })
  afterEach(() => void vi.unstubAllGlobals())
  return { uncaught, logged }
}

/** Tests for both Node and browsers. `peer` returns the address of the server in connection.peer.ts. */
export function defineConnectionTests(peer: () => string) {
  const { uncaught, logged } = watchErrors()
  afterEach(P.close)

  test('passes a response to its request, and logs unexpected frames', async () => {
    P.connect(peer())
    expect((await P.AccountPing(requester)).value).toBe(30)
    await vi.waitFor(() => expect(logged).toHaveBeenCalledTimes(4))
    expect(logged.mock.calls.flat()).toEqual([
      'Unknown callback for call (7)',
      'Unknown transaction',
      'Unknown transaction',
      'Unknown transaction',
    ])
    expect(uncaught).toEqual([])
  })

  test('throws immediately if a request cannot be encoded', async () => {
    const wrong = new P.Common.EmailAddress(5 as never)
    expect(() => P.AccountRequestOneTimeCode(wrong)).toThrow('must be typeof string')
    P.connect(peer())
    expect((await P.AccountPing(requester)).value).toBe(30)
  })

  test('rejects only the affected request after an error or an unreadable response', async () => {
    P.connect(peer())
    await expect(P.AccountSignOut(requester)).rejects.toEqual(
      P.Error.Error.Message(new P.Error.Message('Not signed in')),
    )
    const unreadable = 'Unexpected field id (99) for type (AccountSignUpOutput)'
    await expect(P.AccountSignUp(new P.Account.SignUpInput())).rejects.toThrow(unreadable)
    expect(uncaught).toEqual([expect.objectContaining({ message: unreadable })])
    expect((await P.AccountPing(requester)).value).toBe(30)
  })

  test('rejects pending requests and ends all streams when the connection closes', async () => {
    const onDisconnect = vi.fn()
    const heard: string[] = []
    const listen = (name: string) => (result: P.CallResult<P.Aggregate.BootEvent>) => {
      heard.push(`${name} ${result.type === P.CallResultKind.Output ? result.output.is : result.error.value}`)
      if (heard.length === 1) throw new Error('a listener fails')
    }
    P.connect(peer(), { onDisconnect })
    P.AggregateBoot(requester, listen('a'))
    P.AggregateBoot(requester, listen('b'))
    await vi.waitFor(() => expect(heard).toHaveLength(6))
    expect(heard).toEqual(['a Baseline', 'a Message', 'a Baseline', 'b Baseline', 'b Message', 'b Baseline'])
    expect(uncaught).toEqual([new Error('a listener fails')])

    const unanswered = [P.AccountGetProfiles(P.Data.Boundary.All()), P.AccountGetDevices(requester)]
    expect(await Promise.allSettled(unanswered)).toEqual(unanswered.map(() => ({ status: 'rejected', reason: closed })))
    expect(onDisconnect).toHaveBeenCalledOnce()
    expect(P.isConnected()).toBe(false)

    P.connect(peer())
    expect((await P.AccountPing(requester)).value).toBe(30)
  })
}
