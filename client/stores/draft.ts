import { defineStore } from 'pinia'
import { shallowReactive } from 'vue'
import { useAccountStore } from './account.ts'

/** What was written and not sent, by the chat's identifier. Each profile has its own; where none is named, the active one is meant. */
export const useDraftStore = defineStore('draft', () => {
  const drafts = shallowReactive(new Map<string, unknown>())
  const nameOf = (key: string, writer = useAccountStore().activeAccountId) => `${writer}/${key}`

  const getDraft = <T>(key: string, writer?: number | null) => (drafts.get(nameOf(key, writer)) ?? null) as T | null
  function setDraft(key: string, draft: unknown, writer?: number | null) {
    if (draft === null) drafts.delete(nameOf(key, writer))
    else drafts.set(nameOf(key, writer), draft)
  }
  const $reset = () => drafts.clear()
  return { getDraft, setDraft, $reset }
})
