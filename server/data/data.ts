import { type Database, type Key, open } from 'lmdb'
import * as P from '#protocol'
import { throwOnPromise, batchTransactions } from './commits.ts'
import { folderId, type Use } from './folderInUse.ts'
import { Table } from './table.ts'

/** Data to verify a sign-in. It never leaves the server. */
interface Login {
  /** Salt and slow hash of the password's digest. */
  password?: string
  /**
   * Hashes of the activation tokens mailed to the address. Each can activate the account; once it is active, their
   * links only report that.
   */
  activateTokens?: string[]
  oneTimeToken?: string
  /** IDs of the accounts that invited this address before it had an account. */
  invitedBy?: number[]
}

export interface Mail {
  to: string
  subject: string
  text: string
  link: string
  sent: number
}

/** An uploaded picture, as it is served. */
export interface Picture {
  type: string
  bytes: Uint8Array
}

/** All data of the server, in one transactional store. */
export type Data = ReturnType<typeof openData>

export function openData(folder: string) {
  const root = open({ path: folder, maxDbs: 64 })
  const plain = <V, K extends Key>(name: string): Database<V, K> => root.openDB<V, K>({ name })
  const counters = plain<number, string>('counters')
  const table = <K extends number | string | number[], T extends P.TorvelRuntime.Type>(
    name: string,
    type: { Read(buffer: P.TorvelRuntime.Buffer): T },
  ) => new Table<K, T>(root, name, type)

  return {
    folderId: folderId(folder),
    use: plain<Use, 'server'>('use'),

    emails: table<number, P.Account.Email>('emails', P.Account.Email),
    accounts: table<number, P.Account.Account>('accounts', P.Account.Account),
    users: table<number, P.User.User>('users', P.User.User),
    /** Devices without their tokens, whose hashes are in `deviceTokens`. */
    devices: table<number, P.Auth.Device>('devices', P.Auth.Device),
    groups: table<number, P.Group.Group>('groups', P.Group.Group),
    /** Keyed by group ID and message ID. */
    messages: table<[number, number], P.Chat.Message>('messages', P.Chat.Message),
    /** IDs of the accounts that deleted somebody else's message, keyed by group ID and message ID. */
    messageDeletedBy: plain<number, [number, number]>('removers'),
    /** Keyed by account ID and notification ID. */
    notifications: table<[number, number], P.Notification.Notification>('notifications', P.Notification.Notification),
    reports: table<number, P.Moderation.Report>('reports', P.Moderation.Report),
    features: table<number, P.Feature.Feature>('features', P.Feature.Feature),

    assets: table<number, P.Asset.Asset>('assets', P.Asset.Asset),
    galleries: table<number, P.Asset.Gallery>('galleries', P.Asset.Gallery),
    emojis: table<number, P.Emoji.Emoji>('emojis', P.Emoji.Emoji),
    reactables: table<number, P.Reaction.Reactables>('reactables', P.Reaction.Reactables),
    creations: table<number, P.Creation.Creation>('creations', P.Creation.Creation),
    catalogs: table<number, P.Commerce.Catalog>('catalogs', P.Commerce.Catalog),
    libraries: table<number, P.Commerce.Library>('libraries', P.Commerce.Library),
    wallets: table<number, P.Commerce.Wallet>('wallets', P.Commerce.Wallet),
    orders: table<number, P.Commerce.Order>('orders', P.Commerce.Order),
    products: table<number, P.Product.Product>('products', P.Product.Product),

    /** IDs of e-mail records, keyed by address in lower case. */
    addresses: plain<number, string>('addresses'),
    logins: plain<Login, number>('logins'),
    deviceTokens: plain<string, number>('deviceTokens'),
    /** IDs of e-mail records, keyed by the hash of the token that confirms their deletion. */
    deletions: plain<number, string>('deletions'),
    mails: plain<Mail, number>('mails'),
    /** Keyed by the UUID of the asset. */
    pictures: plain<Picture, string>('pictures'),

    /** Returns a new ID for a kind of entity. IDs are never reused. */
    nextId(kind: string, first = 1) {
      const id = counters.get(kind) ?? first
      counters.put(kind, id + 1)
      return id
    },
    /** Runs the work only once in the lifetime of the store. */
    once(name: string, work: () => void) {
      if (counters.get(name) !== undefined) return
      root.transactionSync(() => {
        work()
        counters.put(name, 1)
      })
    },
    /** Runs the work in one transaction, which is committed when this returns. */
    transaction: <R>(work: () => R) => root.transactionSync(throwOnPromise(work)),
    /**
     * Runs the work in a transaction of its own, but commits it together with other changes that are made at the same
     * time. Settles after the commit.
     */
    batchedTransaction: batchTransactions(root),
    close: () => root.close(),
  }
}
