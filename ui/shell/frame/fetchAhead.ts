import { formatLongDateTime } from '#client/util/dates.ts'

/** What people open next: a group's chat, whose editor takes longest to arrive. */
const next = [
  () => import('#ui/chat/frame/GroupChatView.vue'),
  () => import('#ui/chat/frame/ChatWindowComponent.vue'),
  () => import('#ui/screens/social/group/GroupSectionNav.vue'),
  () => import('#ui/screens/social/group/GroupQAM.vue'),
]

/** The browser reads the rules of a language when they are first needed, and a page that opens would wait for it. */
const rules = [
  () => formatLongDateTime(new Date()),
  () => new Date().toLocaleDateString(),
  () => 'a'.localeCompare('b'),
]

/** Fetches its code while the page has nothing else to do. What fails here is fetched again when it is opened. */
export function fetchAhead() {
  const whenIdle = globalThis.requestIdleCallback ?? setTimeout
  whenIdle(() => void Promise.allSettled(next.map(fetch => fetch())))
  for (const use of rules) whenIdle(use)
}
