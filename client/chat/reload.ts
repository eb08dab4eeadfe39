import { groupChatIdentifier } from '../model/chat/context.ts'
import { useChatStore } from '../stores/chat.ts'
import { useGroupStore } from '../stores/group.ts'
import { logError } from '../util/errors.ts'

/** After an outage: what was written meanwhile appears in every chat that had been loaded. */
export async function reloadChats() {
  const { groups, requestMessages } = useGroupStore()
  const { loadedChats } = useChatStore()
  const loaded = [...groups.keys()].filter(id => loadedChats.has(groupChatIdentifier(id)))
  await Promise.all(loaded.map(id => requestMessages(id).catch(logError)))
}
