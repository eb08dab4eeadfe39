import type { Session } from '../identity/requester.ts'
import { openDatabase, transact } from '../util/database.ts'
import { logError } from '../util/errors.ts'
import { dropRescuedDrafts, readRescuedDrafts, rescueDrafts } from './rescuedDrafts.ts'

/** Each text has a record of its own, so that no window writes over what was written in another. */
export interface StoredDraft extends Session {
  name: string
  /** When the text was begun, which tells it from others with the same name. */
  begun: number
  /** When it was changed last. */
  written: number
  text: string
}

const STORE = 'drafts'
const KEY = ['emailId', 'deviceId', 'name', 'begun'] as const
const keyOf = (draft: StoredDraft) => KEY.map(field => draft[field])
export const isSameDraft = (a: StoredDraft, b: StoredDraft) => KEY.every(field => a[field] === b[field])

/** Outside a browser there is no database. */
const database = globalThis.indexedDB ? openDatabase('mirevo-drafts', { [STORE]: { keyPath: [...KEY] } }) : null
database?.catch(() => {})
/** Tells the other windows of every change. */
const news = database && new BroadcastChannel('mirevo-drafts')
export const onDraftsElsewhere = (listener: () => void) => news?.addEventListener('message', listener)

/** Done when it is on the disk. */
async function change(act: (store: IDBObjectStore) => IDBRequest) {
  if (!database) return
  await transact(await database, STORE, 'readwrite', act)
  news?.postMessage(null)
}
export const storeDraft = (draft: StoredDraft) => change(drafts => drafts.put(draft))
/** The page may go before the database has done it: until then, a rescued draft without text asks for it again. */
export async function forgetDraft(draft: StoredDraft) {
  const drop = () => dropRescuedDrafts(draft, other => isSameDraft(other, draft))
  const deleted = change(drafts => drafts.delete(keyOf(draft)))
  drop()
  rescueDrafts(draft, [{ ...draft, written: draft.written + 1, text: '' }])
  await deleted
  drop()
}
/**
 * Deletes the drafts of a session and of those before it. Whoever has signed in at another window since, be it the same
 * person, keeps theirs.
 */
export function forgetDrafts({ emailId, deviceId }: Session) {
  dropRescuedDrafts({ emailId, deviceId }, draft => draft.emailId === emailId && draft.deviceId <= deviceId)
  return change(drafts => drafts.delete(IDBKeyRange.bound([emailId], [emailId, deviceId, []])))
}

/** Of each draft what was written last. Without text it is deleted, though the disk may still have what it was. */
const latestOf = (drafts: StoredDraft[]) =>
  drafts.filter(
    draft => draft.text && !drafts.some(other => isSameDraft(other, draft) && other.written > draft.written),
  )

export async function readDrafts(session: Session): Promise<StoredDraft[]> {
  const { emailId } = session
  const rescued = readRescuedDrafts(session).filter(draft => draft.emailId === emailId)
  const db = await database?.catch(logError)
  if (!db) return latestOf(rescued)
  const read = () =>
    transact<StoredDraft[]>(db, STORE, 'readonly', drafts => drafts.getAll(IDBKeyRange.bound([emailId], [emailId, []])))
  const stored = await read()
  if (!rescued.length) return stored

  const isNews = (draft: StoredDraft) =>
    !stored.some(other => isSameDraft(other, draft) && other.written >= draft.written)
  const news = rescued.filter(isNews)
  try {
    await Promise.all(news.map(draft => (draft.text ? storeDraft(draft) : forgetDraft(draft))))
  } catch (error) {
    logError(error)
    // The disk is full: they stay where they are.
    return latestOf([...stored, ...news])
  }
  dropRescuedDrafts(session, draft => rescued.some(other => isSameDraft(other, draft)))
  return read()
}
