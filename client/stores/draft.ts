import { defineStore } from 'pinia'
import { shallowReactive, watch } from 'vue'
import * as P from '#protocol'
import { requester, type Session, sessionOf } from '../identity/requester.ts'
import { retrieveStoredRequester } from '../identity/requesterStorage.ts'
import { fromStoredText, toStoredText } from '../model/chat/elementText.ts'
import { logError } from '../util/errors.ts'
import { useAccountStore } from './account.ts'
import { rescueDrafts } from './rescuedDrafts.ts'
import { resetAt } from './resetStores.ts'
import * as disk from './storedDrafts.ts'

interface Draft {
  element: P.Display.Element
  /** The draft as it was kept last; none for what was written without being signed in. */
  record?: disk.StoredDraft
}

/**
 * What was written and not sent, by the chat's identifier. Each profile has its own; where none is named, the active one
 * is meant. Drafts outlive the page, but not the session: whoever signs out leaves none.
 */
export const useDraftStore = defineStore('draft', () => {
  const drafts = shallowReactive(new Map<string, Draft>())
  const onDisk = new WeakSet<disk.StoredDraft>()
  const recordsOnDisk = (are: boolean) =>
    [...drafts.values()].flatMap(({ record }) => (record && onDisk.has(record) === are ? [record] : []))
  const nameOf = (key: string, writer = useAccountStore().activeAccountId) => `${writer}/${key}`

  /** The session of whoever is signed in, or has just signed out. */
  let session: Session | null = null
  watch(
    () => requester.value?.identity.deviceId.value,
    () => {
      if (requester.value) void takeUp()
    },
    { flush: 'sync', immediate: true },
  )

  const getDraft = (key: string, writer?: number | null) => drafts.get(nameOf(key, writer))?.element ?? null
  /** Null deletes the draft. */
  function setDraft(key: string, element: P.Display.Element | null, writer?: number | null) {
    const name = nameOf(key, writer)
    if (element) {
      write(name, element)
      return
    }
    const record = drafts.get(name)?.record
    drafts.delete(name)
    if (record) disk.forgetDraft(record).catch(logError)
  }
  function write(name: string, element: P.Display.Element) {
    const before = drafts.get(name)
    const now = Date.now()
    // The disk takes rich text alone.
    const text = element instanceof P.Display.Element ? toStoredText(element) : null
    // A composer may go only after its user has signed out.
    if (text === null || !requester.value || !session || before?.record?.text === text) {
      drafts.set(name, { ...before, element })
      return
    }
    // Another window may begin a text in the same millisecond.
    const begun = now + Math.random()
    // Whatever the clock says, this is later than what it goes on with.
    const written = Math.max(now, (before?.record?.written ?? 0) + 1)
    const record = { ...session, name, begun, ...before?.record, written, text }
    drafts.set(name, { element, record })
    disk.storeDraft(record).then(() => onDisk.add(record), logError)
  }
  /** A draft changes by itself when a picture in it has been uploaded. */
  function storeChanged() {
    for (const [name, { element, record }] of drafts) if (record) write(name, element)
  }

  /** Editors hand over here what they have not kept yet. */
  const keepers = new Set<() => void>()
  function onKeep(keep: () => void) {
    keepers.add(keep)
    return () => void keepers.delete(keep)
  }
  function keepAll() {
    for (const keep of keepers) keep()
  }

  function open(record: disk.StoredDraft) {
    try {
      drafts.set(record.name, { element: fromStoredText(record.text), record })
      onDisk.add(record)
    } catch (error) {
      logError(error)
      disk.forgetDraft(record).catch(logError)
    }
  }
  /**
   * Takes up what was left by other windows and earlier pages. What was written here stays, unless another window has gone
   * on with the same text, or sent it.
   */
  async function takeUp() {
    // At the start, whoever was signed in is about to be so again.
    const user = requester.value ?? retrieveStoredRequester()
    if (!user) return
    const own = (session = sessionOf(user))
    const known = new Set(recordsOnDisk(true))
    const stored = await disk.readDrafts(own).catch(logError)
    // Another take-up may have begun meanwhile, also for the same user.
    if (!stored || session !== own) return
    stored.sort((a, b) => b.written - a.written)
    // What was written meanwhile is newer.
    keepAll()
    for (const [name, { record }] of drafts) {
      if (!record) continue
      const same = stored.find(other => disk.isSameDraft(other, record))
      if (same && same.written > record.written) open(same)
      else if (!same && known.has(record)) drafts.delete(name)
    }
    for (const record of stored) if (!drafts.has(record.name)) open(record)
  }

  for (const leaving of ['blur', 'visibilitychange']) globalThis.addEventListener?.(leaving, keepAll)
  globalThis.addEventListener?.('focus', takeUp)
  disk.onDraftsElsewhere(() => document.hasFocus() && takeUp())
  globalThis.addEventListener?.('pagehide', () => {
    if (!requester.value || !session) return
    keepAll()
    storeChanged()
    const left = recordsOnDisk(false)
    if (left.length) rescueDrafts(session, left)
  })
  function $reset() {
    drafts.clear()
    if (session) disk.forgetDrafts(session).catch(logError)
    session = null
  }
  function getKeys(writer?: number | null) {
    const start = nameOf('', writer)
    return [...drafts.keys()].filter(name => name.startsWith(start)).map(name => name.slice(start.length))
  }
  return { getDraft, setDraft, getKeys, storeChanged, onKeep, keepAll, takeUp, $reset }
})

resetAt('leaving', useDraftStore)
