import { groupChatIdentifier } from '../model/chat/context.ts'
import { useChatStore } from '../stores/chat.ts'
import { useGroupStore } from '../stores/group.ts'
import { useRouteStore } from '../stores/route.ts'

/** After an outage: the open chat gets what was written meanwhile. The others are loaded anew once they are opened. */
export async function reloadChats() {
  const [chat, groups, route] = [useChatStore(), useGroupStore(), useRouteStore()]
  const isLoaded = (id: number) => chat.loadedChats.has(groupChatIdentifier(id))
  const open = route.currentRoute?.name === 'group:chat' ? route.getGroupId() : null
  for (const id of groups.groups.keys()) if (id !== open && isLoaded(id)) groups.forgetChat(id)
  if (open === null || !isLoaded(open)) return
  await groups.requestMessages(open)
  chat.outages++
}
