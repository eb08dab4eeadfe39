/** For tests: runs the local server in a temporary folder, and connects clients through real sockets. */
import { type ChildProcess, spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { WebSocket } from 'ws'
import * as P from '#protocol'
import { calls } from '#protocol/table'
import type { CallName, Input, Output } from './calls/handler.ts'
import { type RunningServer, type ServerOptions, startServer } from './start.ts'

export const PASSWORD = 'correct horse'
/** Returns the digest of a password, as clients send it. */
export const digestOf = (password: string) =>
  new P.Auth.Password(createHash('sha256').update(password).digest('base64'))

type Event = P.Aggregate.BootEvent
export type TestServer = Awaited<ReturnType<typeof startTestServer>>

/** Starts an empty server, and removes its data when it is closed. */
export async function startTestServer(options: Partial<ServerOptions> = {}) {
  const folder = mkdtempSync(join(tmpdir(), 'mirevo-server-'))
  const server = await startServer({ port: 0, data: folder, empty: true, ...options })
  const people = new Map<string, number>()
  return {
    ...server,
    connect: () => TestClient.open(server.port),
    /**
     * Creates an activated account that is signed in and has an open boot stream. If the name was used before, the
     * account gets another address, since a test may be retried.
     */
    newPerson(name: string) {
      const namesakes = (people.get(name) ?? 0) + 1
      people.set(name, namesakes)
      return Person.signUp(server, name, namesakes === 1 ? name : `${name}.${namesakes}`)
    },
    async close() {
      await server.close()
      rmSync(folder, { recursive: true, force: true })
    },
  }
}

/** Starts the server in its own process, which can be killed. */
export function spawnServer(folder: string) {
  const options = ['--no-window', '--port', '0', '--data', folder, '--empty']
  const args = ['--import', 'tsx', join(import.meta.dirname, '../tools/start.ts'), ...options]
  const child = spawn(process.execPath, args, { stdio: ['ignore', 'pipe', 'inherit'] })
  return new Promise<{ child: ChildProcess; address: string; port: number }>((resolve, reject) => {
    child.once('exit', () => reject(new Error('The server ended')))
    child.stdout.on('data', line => {
      const [address, port] = /http:\/\/127\.0\.0\.1:(\d+)/.exec(String(line)) ?? []
      if (address) resolve({ child, address, port: Number(port) })
    })
  })
}

/** A client with one socket. Refused calls reject with the `Error.Error` of the response. */
export class TestClient {
  /** Events from the boot streams, in the order of their arrival. */
  readonly events: Event[] = []
  private readonly pending = new Map<string, { resolve(output: never): void; reject(error: unknown): void }>()
  private readonly waiting = new Set<() => void>()
  private lastTransaction = -1

  private constructor(readonly socket: WebSocket) {
    socket.on('message', (bytes: Buffer) => this.receive(new Uint8Array(bytes)))
    socket.on('close', () => {
      for (const { reject } of this.pending.values()) reject(new Error('Connection closed'))
      this.pending.clear()
    })
  }
  static async open(port: number) {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/torvel`)
    await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject))
    return new TestClient(socket)
  }
  close() {
    this.socket.close()
  }

  call<N extends CallName>(name: N, input: Input<N>): Promise<Output<N>> {
    if (this.socket.readyState !== WebSocket.OPEN) return Promise.reject(new Error('Connection closed'))
    const id = ++this.lastTransaction
    this.socket.send(P.writeFrame(new P.Header(id, P.HeaderRole.Consumer, false), calls[name].id, input as never))
    return new Promise((resolve, reject) => this.pending.set(`${calls[name].id} ${id}`, { resolve, reject }))
  }

  /**
   * Waits for the first event for which `find` returns a result, including events that have already arrived. Removes
   * the event and returns the result.
   */
  async event<R>(find: (event: Event) => R | undefined | false, within = 2000): Promise<R> {
    const deadline = Date.now() + within
    for (;;) {
      for (const [at, event] of this.events.entries()) {
        const found = find(event)
        if (!found) continue
        this.events.splice(at, 1)
        return found
      }
      const left = deadline - Date.now()
      if (left <= 0) throw new Error(`No such event among: ${this.events.map(({ is }) => is).join(', ')}`)
      await new Promise<void>(resolve => {
        const wake = () => {
          clearTimeout(timer)
          this.waiting.delete(wake)
          resolve()
        }
        const timer = setTimeout(wake, left)
        this.waiting.add(wake)
      })
    }
  }

  private receive(bytes: Uint8Array) {
    const { header, call, buffer } = P.readFrame(bytes)
    const { Output: ResponseType } = Object.values(calls).find(({ id }) => id === call)!
    const key = `${call} ${header.id}`
    const request = this.pending.get(key)
    this.pending.delete(key)
    if (header.error) return request?.reject(P.Error.Error.Read(buffer))
    const output = (ResponseType as { Read(from: typeof buffer): unknown }).Read(buffer)
    if (output instanceof P.Aggregate.BootEvent) this.events.push(output)
    request?.resolve(output as never)
    for (const wake of [...this.waiting]) wake()
  }
}

/** A signed-in account with its own connection. */
export class Person {
  /** The initial data from the boot stream. */
  baseline!: P.Aggregate.Baseline

  private constructor(
    readonly client: TestClient,
    readonly address: string,
    readonly requester: P.Auth.Requester,
  ) {}

  static async signUp(server: Pick<RunningServer, 'address' | 'port'>, name: string, mailbox = name) {
    const client = await TestClient.open(server.port)
    const address = `${mailbox.toLowerCase()}@example.org`
    const { value: device } = await client.call('AccountSignUp', signUpInput(address, name))
    const token = new P.Auth.Token((await mailedLinkParams(server, address)).get('token')!)
    const identifier = P.Auth.DeviceIdentifier.DeviceCredentials(device as P.Auth.DeviceCredentials)
    return Person.signIn(client, address, P.Account.SignInKind.ActivateToken(token), identifier)
  }
  static async signIn(
    client: TestClient,
    address: string,
    kind = P.Account.SignInKind.Password(digestOf(PASSWORD)),
    device = newDevice(),
  ) {
    const person = new Person(client, address, await client.call('AccountSignIn', signInInput(address, kind, device)))
    await person.boot()
    return person
  }

  get accountId() {
    return this.requester.identity!.accountId!
  }
  async boot() {
    const first = await this.client.call('AggregateBoot', this.requester)
    if (!first.IsOfKind('Baseline')) throw new Error('A boot begins with a baseline')
    this.client.events.splice(this.client.events.indexOf(first), 1)
    this.baseline = first.value
  }
  /** Sends a call with this person's credentials. */
  call<N extends CallName>(name: N, input: Input<N>): Promise<Output<N>> {
    if (!(input instanceof P.Auth.Requester)) Object.assign(input, { requester: this.requester })
    return this.client.call(name, input)
  }

  /** Adds another profile to the e-mail address. It uses the same connection. */
  async addProfile(name: string) {
    const profile = new P.Account.Profile({ name: new P.Common.Name(name), visibility: P.Common.Visibility.Public() })
    const change = P.Account.AccountChange.Create(new P.Account.Account({ profile }))
    const { accountId } = await this.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ change }))
    const identity = new P.Auth.Identity({ ...this.requester.identity, accountId })
    return new Person(this.client, this.address, new P.Auth.Requester({ identity, token: this.requester.token }))
  }
  changeFriend(friendId: P.Account.FriendId, change: P.Account.FriendChange) {
    return this.call('AccountChangeFriend', new P.Account.ChangeFriendInput({ friendId, change }))
  }
  /** Sends a friend request, which the other person accepts. */
  async befriend(other: Person) {
    const { Accepted, Invited } = P.Account.FriendChange
    const idOf = (person: Person) => P.Account.FriendId.AccountId(person.accountId)
    await this.changeFriend(idOf(other), Invited(P.Account.InviteRole.Sender()))
    await other.changeFriend(idOf(this), Accepted(P.Account.FriendAcceptance.Account()))
  }
  changeMember(
    groupId: P.Id.GroupId | undefined,
    { accountId: memberAccountId }: Pick<Person, 'accountId'>,
    change: P.Group.MemberChange,
  ) {
    return this.call('GroupChangeMember', new P.Group.ChangeMemberInput({ groupId, memberAccountId, change }))
  }
  /** Changes a message, or creates one. For a new message, `id` is ignored. */
  changeMessage(groupId: P.Id.GroupId | undefined, id: number, change: P.Chat.MessageChange) {
    const messageId = new P.Id.MessageId(id)
    return this.call('GroupChangeMessage', new P.Group.ChangeMessageInput({ groupId, messageId, change }))
  }
}

const newDevice = () => P.Auth.DeviceIdentifier.DeviceContext(new P.Auth.DeviceContext())

export const signUpInput = (address: string, name: string, more: Partial<P.Account.SignUpInput> = {}) =>
  new P.Account.SignUpInput({
    emailAddress: new P.Common.EmailAddress(address),
    name: new P.Common.Name(name),
    password: digestOf(PASSWORD),
    deviceIdentifier: newDevice(),
    visibility: P.Common.Visibility.Public(),
    ...more,
  })

export const signInInput = (address: string, signInKind: P.Account.SignInKind, deviceIdentifier = newDevice()) =>
  new P.Account.SignInInput({ emailAddress: new P.Common.EmailAddress(address), signInKind, deviceIdentifier })

/** Returns the query parameters of the link in the newest mail to an address. */
export async function mailedLinkParams({ address: server }: Pick<RunningServer, 'address'>, address: string) {
  const mails = await (await fetch(`${server}/mail.json?to=${encodeURIComponent(address)}`)).json()
  return new URL(mails[0].link, server).searchParams
}
