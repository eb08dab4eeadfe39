import { defineStore } from 'pinia'
import { shallowReactive, watch } from 'vue'
import * as P from '#protocol'
import { requester, type Session, sessionOf } from '../identity/requester.ts'
import { retrieveStoredRequester } from '../identity/requesterStorage.ts'
import { fromStoredText, toStoredText } from '../model/chat/elementText.ts'
import { logError } from '../util/errors.ts'
import { useAccountStore } from './account.ts'
import { saveToLocalStorage } from './draftFallback.ts'
import { registerReset } from './resetStores.ts'
import * as disk from './storedDrafts.ts'

interface Draft {
  element: P.Display.Element
  /** The draft as it was last stored; undefined if it was written while signed out. */
  record?: disk.StoredDraft
}

/**
 * Unsent texts, keyed by chat identifier. Each profile has its own; `writer` defaults to the active profile. Drafts are
 * kept when the page closes, and deleted when the user signs out.
 */
export const useDraftStore = defineStore('draft', () => {
  const drafts = shallowReactive(new Map<string, Draft>())
  const onDisk = new WeakSet<disk.StoredDraft>()
  const recordsOnDisk = (isOnDisk: boolean) =>
    [...drafts.values()].flatMap(({ record }) => (record && onDisk.has(record) === isOnDisk ? [record] : []))
  const nameOf = (key: string, writer = useAccountStore().activeAccountId) => `${writer}/${key}`

  /** Session of the user who is signed in or has just signed out. */
  let session: Session | null = null
  watch(
    () => requester.value?.identity.deviceId.value,
    () => {
      if (requester.value) void syncWithStorage()
    },
    { flush: 'sync', immediate: true },
  )

  const getDraft = (key: string, writer?: number | null) => drafts.get(nameOf(key, writer))?.element ?? null
  /** Stores a draft; null deletes it. */
  function setDraft(key: string, element: P.Display.Element | null, writer?: number | null) {
    const name = nameOf(key, writer)
    if (element) {
      write(name, element)
      return
    }
    const record = drafts.get(name)?.record
    drafts.delete(name)
    if (record) disk.deleteDraft(record).catch(logError)
  }
  function write(name: string, element: P.Display.Element) {
    const before = drafts.get(name)
    const now = Date.now()
    // Only rich text can be stored.
    const text = element instanceof P.Display.Element ? toStoredText(element) : null
    // A composer may save its text after the user has signed out.
    if (text === null || !requester.value || !session || before?.record?.text === text) {
      drafts.set(name, { ...before, element })
      return
    }
    // The random part distinguishes drafts that two windows begin in the same millisecond.
    const begun = now + Math.random()
    // Always later than the previous version, even if the clock was set back.
    const written = Math.max(now, (before?.record?.written ?? 0) + 1)
    const record = { ...session, name, begun, ...before?.record, written, text }
    drafts.set(name, { element, record })
    disk.storeDraft(record).then(() => onDisk.add(record), logError)
  }
  /** Stores drafts that have changed by themselves, as when the upload of a picture ends. */
  function storeChanged() {
    for (const [name, { element, record }] of drafts) if (record) write(name, element)
  }

  /** Callbacks that save the current text of open editors as drafts. */
  const saveCallbacks = new Set<() => void>()
  function onSaveRequest(save: () => void) {
    saveCallbacks.add(save)
    return () => void saveCallbacks.delete(save)
  }
  function requestSave() {
    for (const save of saveCallbacks) save()
  }

  function open(record: disk.StoredDraft) {
    try {
      drafts.set(record.name, { element: fromStoredText(record.text), record })
      onDisk.add(record)
    } catch (error) {
      logError(error)
      disk.deleteDraft(record).catch(logError)
    }
  }
  /**
   * Loads the drafts of other windows and earlier pages. Keeps the drafts of this window, unless another window has
   * changed or deleted the same draft.
   */
  async function syncWithStorage() {
    // On startup, the stored user is about to be signed in again.
    const user = requester.value ?? retrieveStoredRequester()
    if (!user) return
    const own = (session = sessionOf(user))
    const known = new Set(recordsOnDisk(true))
    const stored = await disk.readDrafts(own).catch(logError)
    // Another call may have started in the meantime, even for the same user.
    if (!stored || session !== own) return
    stored.sort((a, b) => b.written - a.written)
    // Text typed in the meantime is newer than the stored drafts.
    requestSave()
    for (const [name, { record }] of drafts) {
      if (!record) continue
      const same = stored.find(other => disk.isSameDraft(other, record))
      if (same && same.written > record.written) open(same)
      else if (!same && known.has(record)) drafts.delete(name)
    }
    for (const record of stored) if (!drafts.has(record.name)) open(record)
  }

  for (const leaving of ['blur', 'visibilitychange']) globalThis.addEventListener?.(leaving, requestSave)
  globalThis.addEventListener?.('focus', syncWithStorage)
  disk.onDraftChangeInOtherWindow(() => document.hasFocus() && syncWithStorage())
  globalThis.addEventListener?.('pagehide', () => {
    if (!requester.value || !session) return
    requestSave()
    storeChanged()
    const left = recordsOnDisk(false)
    if (left.length) saveToLocalStorage(session, left)
  })
  function $reset() {
    drafts.clear()
    if (session) disk.deleteSessionDrafts(session).catch(logError)
    session = null
  }
  function getKeys(writer?: number | null) {
    const start = nameOf('', writer)
    return [...drafts.keys()].filter(name => name.startsWith(start)).map(name => name.slice(start.length))
  }
  return { getDraft, setDraft, getKeys, storeChanged, onSaveRequest, requestSave, syncWithStorage, $reset }
})

registerReset('signOut', useDraftStore)
