import { defineStore } from 'pinia'

/** What was written and not sent, by the chat's identifier. */
export const useDraftStore = defineStore('draft', () => {
  const drafts = new Map<string, unknown>()
  const getDraft = <T>(key: string) => (drafts.get(key) ?? null) as T | null
  function setDraft(key: string, draft: unknown) {
    if (draft === null) drafts.delete(key)
    else drafts.set(key, draft)
  }
  const $reset = () => drafts.clear()
  return { getDraft, setDraft, $reset }
})
