import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { requesterOf } from '#client/testing.ts'
import { createEmptyDocument, sendWithoutPending } from './newMessage.ts'

it('assigns a failed message to the profile that sent it, even if another one is active by then', async () => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const [auth, accounts] = [useAuthStore(), useAccountStore()]
  for (const id of [1, 2]) accounts.setAccount(new P.Account.Account({ id: new P.Id.AccountId(id) }), null)
  auth.requester = requesterOf(1)
  let fail!: (reason: Error) => void
  const sendMessage = () => new Promise<void>((_, reject) => (fail = reject))
  sendWithoutPending({ identifier: 'chat', sendMessage } as Partial<ChatHandler> as ChatHandler, createEmptyDocument())
  auth.requester = requesterOf(2)
  fail(new Error('No connection'))
  await vi.waitFor(() => expect(useChatStore().pendingMessages.get('chat', 0)?.accountId).toBe(1))
})
