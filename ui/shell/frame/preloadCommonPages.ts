import { formatLongDateTime } from '#client/util/dates.ts'

/** Code that users are likely to need next: the chat of a group, whose editor takes longest to load. */
const pages = [
  () => import('#ui/chat/frame/GroupChatView.vue'),
  () => import('#ui/chat/frame/ChatWindowComponent.vue'),
  () => import('#ui/screens/social/group/GroupSectionNav.vue'),
  () => import('#ui/screens/social/group/GroupQAM.vue'),
]

/** Makes the browser load its locale data, which would otherwise delay the first page that formats or sorts texts. */
const localeUses = [
  () => formatLongDateTime(new Date()),
  () => new Date().toLocaleDateString(),
  () => 'a'.localeCompare('b'),
]

/** Preloads code and locale data while the browser is idle. Code that fails to load is requested again when needed. */
export function preloadCommonPages() {
  const whenIdle = globalThis.requestIdleCallback ?? setTimeout
  whenIdle(() => void Promise.allSettled(pages.map(load => load())))
  for (const use of localeUses) whenIdle(use)
}
