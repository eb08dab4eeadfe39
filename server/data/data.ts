import { type Database, type Key, open } from 'lmdb'
import * as P from '#protocol'
import { atOnce, sharedCommits } from './commits.ts'
import { folderId, type Use } from './inUse.ts'
import { Table } from './table.ts'

/** What a sign-in is checked against. Nothing of it ever leaves the server. */
interface Login {
  /** Salt and slow hash of the password's digest. */
  password?: string
  /** Hashes of the tokens mailed to the address: each link works until one of them was used, and then says so. */
  activateTokens?: string[]
  oneTimeToken?: string
  /** Accounts that invited this address before it had one. */
  invitedBy?: number[]
}

export interface Mail {
  to: string
  subject: string
  text: string
  link: string
  sent: number
}

/** An uploaded file, as it is delivered. */
export interface Picture {
  type: string
  bytes: Uint8Array
}

/** All that the server keeps, in one transactional store. */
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
    /** Without their tokens: `deviceTokens` holds a hash of each. */
    devices: table<number, P.Auth.Device>('devices', P.Auth.Device),
    groups: table<number, P.Group.Group>('groups', P.Group.Group),
    /** By group and message id. */
    messages: table<[number, number], P.Chat.Message>('messages', P.Chat.Message),
    /** Who deleted a message of somebody else, by group and message id. */
    removers: plain<number, [number, number]>('removers'),
    /** By account and notification id. */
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

    /** E-mail ids by address, in lower case. */
    addresses: plain<number, string>('addresses'),
    logins: plain<Login, number>('logins'),
    deviceTokens: plain<string, number>('deviceTokens'),
    /** E-mail ids by the hash of the token that confirms their deletion. */
    deletions: plain<number, string>('deletions'),
    mails: plain<Mail, number>('mails'),
    /** By the uuid of their asset. */
    pictures: plain<Picture, string>('pictures'),

    /** The next id of a kind of entity; ids are never used twice. */
    nextId(kind: string, first = 1) {
      const id = counters.get(kind) ?? first
      counters.put(kind, id + 1)
      return id
    },
    /** Does some work at most once in the life of the store. */
    once(name: string, work: () => void) {
      if (counters.get(name) !== undefined) return
      root.transactionSync(() => {
        work()
        counters.put(name, 1)
      })
    },
    /** Runs the work whole or not at all; when this returns, the work is kept. */
    change: <R>(work: () => R) => root.transactionSync(atOnce(work)),
    /** The same, in one commit with all else that is asked for at this time; settles when the work is kept. */
    changeTogether: sharedCommits(root),
    close: () => root.close(),
  }
}
