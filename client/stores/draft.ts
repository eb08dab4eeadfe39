import { defineStore } from 'pinia'
import { shallowReactive } from 'vue'
import * as P from '#protocol'
import { forgetStoredDrafts, retrieveStoredDrafts, storeChangedDrafts, storeDraft } from './storedDrafts.ts'
import { useAccountStore } from './account.ts'
import { requester } from '../identity/requester.ts'
import { resetAt } from './resetStores.ts'

/**
 * What was written and not sent, by the chat's identifier. Each profile has its own; where none is named, the active one
 * is meant. Drafts outlive the page, but not the session: whoever signs out leaves none.
 */
export const useDraftStore = defineStore('draft', () => {
  const drafts = shallowReactive(new Map<string, unknown>(retrieveStoredDrafts()))
  const nameOf = (key: string, writer = useAccountStore().activeAccountId) => `${writer}/${key}`

  const getDraft = <T>(key: string, writer?: number | null) => (drafts.get(nameOf(key, writer)) ?? null) as T | null
  function setDraft(key: string, draft: unknown, writer?: number | null) {
    const name = nameOf(key, writer)
    if (draft === null) drafts.delete(name)
    else drafts.set(name, draft)
    // A composer may go only after its user has signed out.
    if (requester.value) storeDraft(name, draft instanceof P.Display.Element ? draft : null)
  }
  globalThis.addEventListener?.('pagehide', () => {
    if (requester.value) storeChangedDrafts(drafts)
  })
  function $reset() {
    drafts.clear()
    forgetStoredDrafts()
  }
  function getKeys(writer?: number | null) {
    const start = nameOf('', writer)
    return [...drafts.keys()].filter(name => name.startsWith(start)).map(name => name.slice(start.length))
  }
  return { getDraft, setDraft, getKeys, $reset }
})

resetAt('leaving', useDraftStore)
