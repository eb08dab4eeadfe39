import type { Session } from '../identity/requester.ts'
import { logError } from '../util/errors.ts'
import { pageStorage } from '../util/stored.ts'
import type { StoredDraft } from './storedDrafts.ts'

const KEY = 'drafts'
/** Older versions stored all drafts here, as pairs of name and text. */
type Entry = StoredDraft | [name: string, text: string]

/**
 * Returns the drafts that a page saved to local storage while closing, since it had not stored them in the database
 * yet.
 */
export function readFromLocalStorage(session: Session): StoredDraft[] {
  try {
    const entries: Entry[] = JSON.parse(pageStorage.get(KEY) ?? '[]')
    return entries.map(entry =>
      Array.isArray(entry) ? { ...session, name: entry[0], text: entry[1], begun: 0, written: 0 } : entry,
    )
  } catch (error) {
    logError(error)
    pageStorage.remove(KEY)
    return []
  }
}

function write(drafts: StoredDraft[]) {
  if (drafts.length) pageStorage.set(KEY, JSON.stringify(drafts))
  else pageStorage.remove(KEY)
}
/**
 * Saves drafts to local storage while a page closes. The database may lose writes at that moment, even with an
 * immediate commit.
 */
export const saveToLocalStorage = (session: Session, drafts: StoredDraft[]) =>
  write([...readFromLocalStorage(session), ...drafts])
export const removeFromLocalStorage = (session: Session, isDropped: (draft: StoredDraft) => boolean) =>
  write(readFromLocalStorage(session).filter(draft => !isDropped(draft)))
