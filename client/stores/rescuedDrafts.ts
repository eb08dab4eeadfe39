import type { Session } from '../identity/requester.ts'
import { logError } from '../util/errors.ts'
import { pageStorage } from '../util/stored.ts'
import type { StoredDraft } from './storedDrafts.ts'

const KEY = 'drafts'
/** Versions before the database kept all drafts here, with nothing but their names. */
type Entry = StoredDraft | [name: string, text: string]

/** What a page had not brought to the disk when it went. Local storage answers at once. */
export function readRescuedDrafts(session: Session): StoredDraft[] {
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
/** As a page goes, the database may lose what it is given, even when it is told to commit at once. */
export const rescueDrafts = (session: Session, drafts: StoredDraft[]) =>
  write([...readRescuedDrafts(session), ...drafts])
export const dropRescuedDrafts = (session: Session, isDropped: (draft: StoredDraft) => boolean) =>
  write(readRescuedDrafts(session).filter(draft => !isDropped(draft)))
