/** What people open next: a group's chat, whose editor takes longest to arrive. */
const next = [
  () => import('#ui/chat/frame/GroupChatView.vue'),
  () => import('#ui/chat/frame/ChatWindowComponent.vue'),
  () => import('#ui/screens/social/group/GroupSectionNav.vue'),
  () => import('#ui/screens/social/group/GroupQAM.vue'),
]

/** Fetches its code while the page has nothing else to do. What fails here is fetched again when it is opened. */
export function fetchAhead() {
  const whenIdle = globalThis.requestIdleCallback ?? setTimeout
  whenIdle(() => void Promise.allSettled(next.map(fetch => fetch())))
}
