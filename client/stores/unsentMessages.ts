import { toRaw, watch } from 'vue'
import * as P from '#protocol'
import { requester, type Session, sessionOf } from '../identity/requester.ts'
import { fromStoredText, toStoredText } from '../model/chat/elementText.ts'
import type { PendingMessage, PendingMessageFields, SendFailure } from '../model/chat/pending.ts'
import { openDatabase, runInTransaction } from '../util/database.ts'
import { logError } from '../util/errors.ts'
import { registerReset } from './resetStores.ts'

/** A message that was sent, but not confirmed by the server. */
interface UnsentMessage extends Session {
  key: string
  page: string
  chat: string
  accountId: number
  text: string
  written: Date
  writtenAfter: number | null
  failure: SendFailure | null
}

/** Maximum time to wait for the lock of a page that is closing, in milliseconds. */
const LOCK_TIMEOUT = 5000

/**
 * ID of this page, and name of a lock that it holds while it is open. Other pages take over its unsent messages only
 * after that.
 */
const PAGE_ID = crypto.randomUUID()
const holdLock = () =>
  new Promise<void>((done, failed) => {
    const hold = () => new Promise(() => done())
    navigator.locks.request(PAGE_ID, hold).catch(failed)
  })
async function openOwnDatabase() {
  await holdLock()
  return openDatabase('mirevo-unsent', { messages: { keyPath: 'key' } })
}
/** Null outside a browser, which has no IndexedDB. */
const database = globalThis.indexedDB ? openOwnDatabase() : null
database?.catch(() => {})

/** Session of the user who is signed in or has just signed out. */
let session: Session | null = null
watch(
  requester,
  now => {
    if (now) session = sessionOf(now)
  },
  { flush: 'sync', immediate: true },
)

const change = async (act: (messages: IDBObjectStore) => IDBRequest) =>
  database && runInTransaction(await database, 'messages', 'readwrite', act)

/** Resolves when the message is on disk. */
export async function storeUnsent(chat: string, message: PendingMessage): Promise<void> {
  // The server may answer after the user has signed out.
  if (!requester.value || !session) return
  const { key, accountId, element, written, writtenAfter, failure } = toRaw(message)
  const text = toStoredText(element.root)
  const stored: UnsentMessage = {
    ...session,
    key,
    page: PAGE_ID,
    chat,
    accountId,
    text,
    written,
    writtenAfter,
    failure,
  }
  await change(messages => messages.put(stored))
}
export const deleteUnsent = (key: string) => change(messages => messages.delete(key)).catch(logError)

/** Returns the unsent messages of a user, sorted by the time of writing. */
async function readOf(userEmailId: number | undefined): Promise<UnsentMessage[]> {
  if (!database) return []
  const all = await runInTransaction<UnsentMessage[]>(await database, 'messages', 'readonly', messages =>
    messages.getAll(),
  )
  return all.filter(({ emailId }) => emailId === userEmailId).sort((a, b) => a.written.getTime() - b.written.getTime())
}

const toFields = ({ accountId, text, written, ...fields }: UnsentMessage): PendingMessageFields => ({
  ...fields,
  accountId: new P.Id.AccountId(accountId),
  created: written,
  element: fromStoredText(text),
})
/**
 * Passes on the unsent messages of other pages in a chat, as soon as each page has closed. The callback has to store
 * them again.
 */
export async function takeOverUnsent(chat: string, take: (message: PendingMessageFields) => void): Promise<void> {
  const userEmailId = session?.emailId
  const left = async () =>
    (await readOf(userEmailId)).filter(message => message.chat === chat && message.page !== PAGE_ID)
  const pages = new Set((await left()).map(({ page }) => page))
  for (const page of pages) {
    const takeAll = async () => {
      for (const message of await left()) if (message.page === page) take(toFields(message))
    }
    navigator.locks.request(page, { signal: AbortSignal.timeout(LOCK_TIMEOUT) }, takeAll).catch(error => {
      // A timeout means that the page is still open.
      if (error.name !== 'TimeoutError') logError(error)
    })
  }
}

/**
 * Deletes the messages of a session and of earlier ones. Keeps those of later sign-ins in other windows, even by the
 * same user.
 */
async function deleteUnsentOfSession({ emailId, deviceId }: Session) {
  for (const message of await readOf(emailId)) if (message.deviceId <= deviceId) void deleteUnsent(message.key)
}
registerReset('signOut', () => ({ $reset: () => session && void deleteUnsentOfSession(session).catch(logError) }))
