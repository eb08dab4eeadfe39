import type { Session } from '../identity/requester.ts'
import { openDatabase, runInTransaction } from '../util/database.ts'
import { logError } from '../util/errors.ts'
import { readFromLocalStorage, removeFromLocalStorage, saveToLocalStorage } from './draftFallback.ts'

/** A draft in the database. Each text has its own record, so that no window overwrites the text of another. */
export interface StoredDraft extends Session {
  name: string
  /** Time at which the text was begun; distinguishes drafts with the same name. */
  begun: number
  /** Time of the last change. */
  written: number
  text: string
}

const STORE = 'drafts'
const KEY = ['emailId', 'deviceId', 'name', 'begun'] as const
const keyOf = (draft: StoredDraft) => KEY.map(field => draft[field])
export const isSameDraft = (a: StoredDraft, b: StoredDraft) => KEY.every(field => a[field] === b[field])

/** Null outside a browser, which has no IndexedDB. */
const database = globalThis.indexedDB ? openDatabase('mirevo-drafts', { [STORE]: { keyPath: [...KEY] } }) : null
database?.catch(() => {})
/** Notifies other windows of every change. */
const channel = database && new BroadcastChannel('mirevo-drafts')
export const onDraftChangeInOtherWindow = (listener: () => void) => channel?.addEventListener('message', listener)

/** Changes the database, and resolves when the change is on disk. */
async function change(act: (store: IDBObjectStore) => IDBRequest) {
  if (!database) return
  await runInTransaction(await database, STORE, 'readwrite', act)
  channel?.postMessage(null)
}
export const storeDraft = (draft: StoredDraft) => change(drafts => drafts.put(draft))
/**
 * Deletes a draft. If the page closes before the database is done, an empty copy in local storage marks the draft as
 * deleted.
 */
export async function deleteDraft(draft: StoredDraft) {
  const drop = () => removeFromLocalStorage(draft, other => isSameDraft(other, draft))
  const deleted = change(drafts => drafts.delete(keyOf(draft)))
  drop()
  saveToLocalStorage(draft, [{ ...draft, written: draft.written + 1, text: '' }])
  await deleted
  drop()
}
/**
 * Deletes the drafts of a session and of earlier ones. Keeps those of later sign-ins in other windows, even by the same
 * user.
 */
export function deleteSessionDrafts({ emailId, deviceId }: Session) {
  removeFromLocalStorage({ emailId, deviceId }, draft => draft.emailId === emailId && draft.deviceId <= deviceId)
  return change(drafts => drafts.delete(IDBKeyRange.bound([emailId], [emailId, deviceId, []])))
}

/**
 * Returns the latest version of each draft. A version without text marks a deleted draft, which the database may still
 * contain.
 */
const latestOf = (drafts: StoredDraft[]) =>
  drafts.filter(
    draft => draft.text && !drafts.some(other => isSameDraft(other, draft) && other.written > draft.written),
  )

export async function readDrafts(session: Session): Promise<StoredDraft[]> {
  const { emailId } = session
  const fromLocalStorage = readFromLocalStorage(session).filter(draft => draft.emailId === emailId)
  const db = await database?.catch(logError)
  if (!db) return latestOf(fromLocalStorage)
  const read = () =>
    runInTransaction<StoredDraft[]>(db, STORE, 'readonly', drafts =>
      drafts.getAll(IDBKeyRange.bound([emailId], [emailId, []])),
    )
  const stored = await read()
  if (!fromLocalStorage.length) return stored

  const isNewer = (draft: StoredDraft) =>
    !stored.some(other => isSameDraft(other, draft) && other.written >= draft.written)
  const newer = fromLocalStorage.filter(isNewer)
  try {
    await Promise.all(newer.map(draft => (draft.text ? storeDraft(draft) : deleteDraft(draft))))
  } catch (error) {
    logError(error)
    // The disk is full, so leave the drafts in local storage.
    return latestOf([...stored, ...newer])
  }
  removeFromLocalStorage(session, draft => fromLocalStorage.some(other => isSameDraft(other, draft)))
  return read()
}
