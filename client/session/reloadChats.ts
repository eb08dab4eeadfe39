import { groupChatIdentifier } from '../model/chat/context.ts'
import { useChatStore } from '../stores/chat.ts'
import { useGroupStore } from '../stores/group.ts'
import { useRouteStore } from '../stores/route.ts'

/**
 * Loads the new messages of the open chat after an outage. Removes all other chats from memory, so that they reload
 * when they are opened.
 */
export async function reloadChats() {
  const [chat, groups, route] = [useChatStore(), useGroupStore(), useRouteStore()]
  const isLoaded = (id: number) => chat.loadedChats.has(groupChatIdentifier(id))
  const open = route.currentRoute?.name === 'group:chat' ? route.getGroupId() : null
  for (const id of groups.groups.keys()) if (id !== open && isLoaded(id)) groups.unloadChat(id)
  if (open === null || !isLoaded(open)) return
  await groups.requestMessages(open)
  chat.outages++
}
